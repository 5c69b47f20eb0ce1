import { effect, inject } from '@angular/core';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import type { View } from './views';

/** Pages that only show how a visit stands: nothing is lost when they are passed over. */
const passed = new WeakSet<Page>();

/**
 * Every way back from the page leads to its list, or where that isn't open to the page below. Forms that were sent are
 * passed over. Anything else between, opened by a notification perhaps, may be half filled in and comes first.
 */
export function wayBack(list: () => View['list']): () => Promise<void> {
  const [nav, page] = [inject(NavService), inject<Page>(Page)];
  passed.add(page);
  const below = () => nav.pages().slice(0, Math.max(0, nav.pages().indexOf(page)));
  const goal = () => {
    const open = below().filter(({ leaving }) => !leaving());
    const nearest = open.findLast((one) => !passed.has(one));
    return nearest?.name === list() ? nearest : open.at(-1);
  };
  const back = async () => {
    const target = goal();
    await (target ? nav.popTo(target) : page.close());
  };
  // The phone's own swipe knows only the next page.
  effect(() => page.leadBack(goal() === below().at(-1) ? undefined : back));
  return back;
}
