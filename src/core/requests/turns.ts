import { DestroyRef, inject } from '@angular/core';

/** Detects replies that are outdated, because a newer request was sent or the page was closed. */
export class Turns {
  private turn = 0;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.turn++);
  }

  /** Starts a turn before a request. Returns a function that tells whether this turn is still the newest. */
  next(): () => boolean {
    const mine = ++this.turn;
    return () => mine === this.turn;
  }
}
