/** Keeps the newest request apart from those that it has overtaken. */
export class Turns {
  private turn = 0;

  /** Starts a turn; the answer tells whether it is still the newest. */
  next(): () => boolean {
    const mine = ++this.turn;
    return () => mine === this.turn;
  }
}
