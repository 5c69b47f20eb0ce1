/**
 * Ionic's controllers, in a file that can be imported dynamically. A dynamic import of Ionic's index would add all of
 * Ionic to the initial bundle.
 */
export { actionSheetController, alertController, modalController, popoverController } from '@ionic/core/components';
