/**
 * Ionic's controllers. Import this file dynamically: a dynamic import of Ionic's own index would add all of Ionic to
 * the initial bundle.
 */
export { actionSheetController, alertController, modalController, popoverController } from '@ionic/core/components';
