import { bootstrapApplication } from '@angular/platform-browser';
import { provideZonelessChangeDetection } from '@angular/core';
import { initialize } from '@ionic/core/components';
import { checks } from './app/checks';
import { MyApp } from './app/my-app';

// Journeys in the browser don't wait for transitions.
const animated = new URLSearchParams(location.search).get('ionic:animated') !== 'false';
// Ionic takes settings from the address, which a page in a frame can choose, and keeps them if that says so.
history.replaceState(null, '', location.pathname);

initialize({
  mode: 'ios',
  backButtonText: '',
  animated,
  // Whatever was kept: nothing that a question says runs as a script.
  innerHTMLTemplatesEnabled: false,
  sanitizerEnabled: true,
});
document.documentElement.classList.add('ion-ce');

bootstrapApplication(MyApp, { providers: [provideZonelessChangeDetection(), checks] }).catch((error) =>
  console.error(error),
);
