/**
 * Ionic's controllers, for dynamic imports. A dynamic import of Ionic's own index would keep everything that the index
 * exports, and so enlarge the initial bundle.
 */
export { actionSheetController, alertController, modalController, popoverController } from '@ionic/core/components';
