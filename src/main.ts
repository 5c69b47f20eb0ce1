import { bootstrapApplication } from '@angular/platform-browser';
import { provideZonelessChangeDetection } from '@angular/core';
import { initialize } from '@ionic/core/components';
import { checks } from './app/checks';
import { MyApp } from './app/my-app';

// Journeys switch animations off with "?ionic:animated=false".
const animated = new URLSearchParams(location.search).get('ionic:animated') !== 'false';
// Ionic reads settings from the address and can store them. A web page in a frame can change the address, so the query
// is removed.
history.replaceState(null, '', location.pathname);

initialize({
  mode: 'ios',
  backButtonText: '',
  animated,
  // Set explicitly, as stored settings could differ: texts in dialogs must never run as scripts.
  innerHTMLTemplatesEnabled: false,
  sanitizerEnabled: true,
});
document.documentElement.classList.add('ion-ce');

bootstrapApplication(MyApp, { providers: [provideZonelessChangeDetection(), checks] }).catch((error) =>
  console.error(error),
);
