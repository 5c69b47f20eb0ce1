import { DestroyRef, effect, inject } from '@angular/core';
import { Page } from '../../core/nav.service';

/** Ends a player's sound when its page is left, or another one comes over it: by itself it would go on. */
export function silentWhenLeft(player: () => HTMLMediaElement | undefined): void {
  const page = inject(Page, { optional: true });
  effect(() => {
    if (page && !page.shown()) player()?.pause();
  });
  inject(DestroyRef).onDestroy(() => player()?.pause());
}
