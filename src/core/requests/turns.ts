import { DestroyRef, inject } from '@angular/core';

/** Keeps the newest request apart from those that it has overtaken, or whose page was left. */
export class Turns {
  private turn = 0;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.turn++);
  }

  /** Starts a turn; the answer tells whether it is still the newest. */
  next(): () => boolean {
    const mine = ++this.turn;
    return () => mine === this.turn;
  }
}
