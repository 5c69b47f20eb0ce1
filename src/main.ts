import { bootstrapApplication } from '@angular/platform-browser';
import { provideZonelessChangeDetection } from '@angular/core';
import { initialize } from '@ionic/core/components';
import { checks } from './app/checks';
import { MyApp } from './app/my-app';

const query = new URLSearchParams(location.search);

initialize({
  mode: 'ios',
  backButtonText: '',
  // Journeys in the browser don't wait for transitions.
  animated: query.get('ionic:animated') !== 'false',
  // Ionic takes settings from the address, which a page in a frame can choose.
  innerHTMLTemplatesEnabled: false,
  sanitizerEnabled: true,
});
document.documentElement.classList.add('ion-ce');

bootstrapApplication(MyApp, { providers: [provideZonelessChangeDetection(), checks] }).catch((error) =>
  console.error(error),
);
