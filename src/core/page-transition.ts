/** By itself, for the same reason as the dialogs' controllers. */
export { iosTransitionAnimation } from '@ionic/core/components';
