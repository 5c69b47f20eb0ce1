/** Measures time, without pauses. */
export class Stopwatch {
  /** The milliseconds measured until the last pause. */
  private before = 0;
  private since?: number;

  get seconds(): number {
    return (this.before + (this.since === undefined ? 0 : performance.now() - this.since)) / 1000;
  }

  /** Starts the stopwatch, or continues after a pause. */
  start(): void {
    this.since ??= performance.now();
  }

  pause(): void {
    this.before = this.seconds * 1000;
    this.since = undefined;
  }
}
