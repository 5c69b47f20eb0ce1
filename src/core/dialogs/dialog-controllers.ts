/** By themselves: a dynamic import of Ionic's index would put the whole of it into what the app loads at its start. */
export { actionSheetController, alertController, modalController, popoverController } from '@ionic/core/components';
