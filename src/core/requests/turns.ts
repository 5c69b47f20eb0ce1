import { DestroyRef, inject } from '@angular/core';

/** Detects replies that are outdated, because a newer request was sent or the page was closed. */
export class Turns {
  private turn = 0;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.turn++);
  }

  /** Call this before a request. Returns a function that tells whether the request is still the newest. */
  next(): () => boolean {
    const mine = ++this.turn;
    return () => mine === this.turn;
  }
}
