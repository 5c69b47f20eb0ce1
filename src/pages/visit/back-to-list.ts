import { effect, inject } from '@angular/core';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import type { View } from './views';

/** Pages without a form, which going back can skip. */
const skippablePages = new WeakSet<Page>();

/**
 * Lets the user go straight back to `list` if only submitted forms and `skippablePages` lie in between. Otherwise,
 * going back skips only submitted forms. Returns the function that goes back.
 */
export function backToList(list: () => View['list']): () => Promise<void> {
  const [nav, page] = [inject(NavService), inject<Page>(Page)];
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
  // Ionic's own back swipe always leads to the page directly below, and a back handler turns this swipe off. So a
  // handler is only set if going back must skip pages.
  effect(() => page.handleBack(findTarget() === below().at(-1) ? undefined : back));
  return back;
}
