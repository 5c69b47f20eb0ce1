import { DestroyRef, computed, inject, signal } from '@angular/core';

/** The minute in which no further code can be asked for. It ends with its page. */
export function countdown(seconds = 60) {
  const left = signal(0);
  let timer: ReturnType<typeof setInterval> | undefined;
  const stop = () => clearInterval(timer);
  inject(DestroyRef).onDestroy(stop);

  return {
    isTimeout: computed(() => left() > 0),
    tips: computed(() => (left() ? `重新发送（${left()}）` : '重新发送')),
    start(): void {
      stop();
      left.set(seconds);
      timer = setInterval(() => {
        left.update((now) => now - 1);
        if (!left()) stop();
      }, 1000);
    },
  };
}
