import { DestroyRef, effect, inject } from '@angular/core';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';

/** Two players at once can't be understood: the newer one goes on. */
document.addEventListener(
  'play',
  ({ target }) =>
    document
      .querySelectorAll<HTMLMediaElement>('audio, video')
      .forEach((player) => player !== target && player.pause()),
  true,
);

/** Ends a player's sound when its page is left, or anything comes over it: by itself it would go on. */
export function silentWhenLeft(player: () => HTMLMediaElement | undefined): void {
  const nav = inject(NavService);
  const page = inject(Page, { optional: true });
  effect(() => {
    if (page && nav.front() !== page) player()?.pause();
  });
  inject(DestroyRef).onDestroy(() => player()?.pause());
}
