import type { AnimationBuilder } from '@ionic/core';
import { createAnimation } from '@ionic/core/components';

/**
 * Slides a page in from the right, and out again when it closes. Ionic's own transition also animates the headers, and
 * therefore starts later.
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
