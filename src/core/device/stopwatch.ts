/** How long something has run, without its pauses. */
export class Stopwatch {
  /** Milliseconds before the last pause. */
  private before = 0;
  private since?: number;

  get seconds(): number {
    return (this.before + (this.since === undefined ? 0 : performance.now() - this.since)) / 1000;
  }

  /** Goes on where it was paused. */
  start(): void {
    this.since ??= performance.now();
  }

  pause(): void {
    this.before = this.seconds * 1000;
    this.since = undefined;
  }
}
