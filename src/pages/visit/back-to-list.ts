import { effect, inject } from '@angular/core';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import type { View } from './views';

/** The opened detail and result pages. Going back can skip them. */
const skippablePages = new WeakSet<Page>();

/**
 * Makes going back skip submitted forms, and also `skippablePages` if skipping them leads to `list`. Returns the
 * function that goes back.
 */
export function backToList(list: () => View['list']): () => Promise<void> {
  const nav = inject(NavService);
  const page = inject<Page>(Page);
  skippablePages.add(page);
  const below = () => nav.pages().slice(0, Math.max(0, nav.pages().indexOf(page)));
  const findTarget = () => {
    const notSubmitted = below().filter(({ leaving }) => !leaving());
    const nearest = notSubmitted.findLast((one) => !skippablePages.has(one));
    return nearest?.name === list() ? nearest : notSubmitted.at(-1);
  };
  const back = async () => {
    const target = findTarget();
    await (target ? nav.popTo(target) : page.close());
  };
  // Sets a back handler only if going back must skip pages, because a handler turns off Ionic's back swipe.
  effect(() => page.handleBack(findTarget() === below().at(-1) ? undefined : back));
  return back;
}
