/**
 * Ionic's controllers, for dynamic imports. A dynamic import of Ionic's own index would include all of its exports.
 */
export { actionSheetController, alertController, modalController, popoverController } from '@ionic/core/components';
