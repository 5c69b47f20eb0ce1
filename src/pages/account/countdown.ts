import { DestroyRef, computed, inject, signal } from '@angular/core';

/** Counts down the minute before another code can be sent. */
export function countdown(counter = (left: number) => `重新发送（${left}）`, initial = '重新发送') {
  const left = signal<number | undefined>(undefined);
  let timer: ReturnType<typeof setInterval> | undefined;
  const stop = () => clearInterval(timer);
  inject(DestroyRef).onDestroy(stop);

  return {
    /** True during the countdown. */
    isTimeout: computed(() => !!left()),
    tips: computed(() => {
      const seconds = left();
      return seconds === undefined ? initial : seconds ? counter(seconds) : '重新发送';
    }),
    start(): void {
      stop();
      left.set(60);
      // Phones stop timers while the user reads the SMS in another app, so the time left comes from the clock.
      const end = Date.now() + 60_000;
      timer = setInterval(() => {
        left.set(Math.max(0, Math.round((end - Date.now()) / 1000)));
        if (!left()) stop();
      }, 1000);
    },
  };
}
