import { DestroyRef, effect, inject } from '@angular/core';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';

/** Pauses all other players when one starts. */
document.addEventListener(
  'play',
  ({ target }) =>
    document
      .querySelectorAll<HTMLMediaElement>('audio, video')
      .forEach((player) => player !== target && player.pause()),
  true,
);

/** Pauses a player when its component is destroyed or its page is no longer in front. */
export function pauseWhenLeft(player: () => HTMLMediaElement | undefined): void {
  const nav = inject(NavService);
  const page = inject(Page, { optional: true });
  effect(() => {
    if (page && nav.front() !== page) player()?.pause();
  });
  inject(DestroyRef).onDestroy(() => player()?.pause());
}
