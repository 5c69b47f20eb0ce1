/** Import this file dynamically instead of Ionic's index, which would load everything that Ionic exports. */
export { actionSheetController, alertController, modalController, popoverController } from '@ionic/core/components';
