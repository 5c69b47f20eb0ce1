import { effect, inject } from '@angular/core';
import { NavService } from '../../core/nav.service';
import { Page } from '../../core/page';
import type { View } from './views';

/**
 * Every way back from the page leads to its list, or where that isn't open to the page below. Forms that were sent are
 * passed over; one that is still being filled in is not.
 */
export function wayBack(view: () => Pick<View, 'list' | 'form'>): () => Promise<void> {
  const [nav, page] = [inject(NavService), inject<Page>(Page)];
  const below = () => nav.pages().slice(0, Math.max(0, nav.pages().indexOf(page)));
  const goal = () => {
    const { list, form } = view();
    const open = below().filter(({ leaving }) => !leaving);
    const nearest = open.findLast(({ name }) => name === list || name === form);
    return nearest?.name === list ? nearest : open.at(-1);
  };
  const back = async () => {
    const target = goal();
    await (target ? nav.popTo(target) : page.close());
  };
  // The phone's own swipe knows only the next page.
  effect(() => page.askBeforeLeaving(goal() === below().at(-1) ? undefined : () => back().then(() => false)));
  return back;
}
