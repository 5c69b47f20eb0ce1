/**
 * Adds up time over repeated starts and pauses. `seconds` can be read in both states, and a second
 * `start` changes nothing.
 */
export class Stopwatch {
  /** The milliseconds measured until the last pause. */
  private elapsed = 0;
  private startedAt?: number;

  get seconds(): number {
    return (this.elapsed + (this.startedAt === undefined ? 0 : performance.now() - this.startedAt)) / 1000;
  }

  start(): void {
    this.startedAt ??= performance.now();
  }

  pause(): void {
    // Needs `startedAt` for the current run, so it must be cleared afterwards.
    this.elapsed = this.seconds * 1000;
    this.startedAt = undefined;
  }
}
