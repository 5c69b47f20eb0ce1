import type { AnimationBuilder } from '@ionic/core';
import { createAnimation } from '@ionic/core/components';

/**
 * A page slides in over the one below, and out again. Each moves as a whole: Ionic's own transition prepares an
 * animation for every part of their heads, and the new page is seen that much later.
 */
export const pageTransition: AnimationBuilder = (_, { enteringEl, leavingEl, direction }) => {
  const back = direction === 'back';
  const slide = (page: HTMLElement, from: string, to: string) =>
    createAnimation().addElement(page).fromTo('transform', `translateX(${from})`, `translateX(${to})`);
  return createAnimation()
    .addElement(enteringEl)
    .beforeRemoveClass('ion-page-invisible')
    .duration(400)
    .easing('cubic-bezier(0.32, 0.72, 0, 1)')
    .addAnimation([slide(enteringEl, back ? '-25%' : '100%', '0'), slide(leavingEl, '0', back ? '100%' : '-25%')]);
};
