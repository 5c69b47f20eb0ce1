import { bootstrapApplication } from '@angular/platform-browser';
import { provideBrowserGlobalErrorListeners, provideZonelessChangeDetection } from '@angular/core';
import { initialize } from '@ionic/core/components';
import { checks } from './app/checks';
import { MyApp } from './app/my-app';

// Journeys switch animations off with "?ionic:animated=false".
const animated = new URLSearchParams(location.search).get('ionic:animated') !== 'false';
// Removes the query before Ionic reads settings from it, because a web page in an iframe of the app could reload the
// app with any query.
history.replaceState(null, '', location.pathname);

initialize({
  mode: 'ios',
  backButtonText: '',
  animated,
  // Texts in dialogs must never run as scripts, whatever settings Ionic has stored.
  innerHTMLTemplatesEnabled: false,
  sanitizerEnabled: true,
});
document.documentElement.classList.add('ion-ce');

bootstrapApplication(MyApp, {
  providers: [provideZonelessChangeDetection(), provideBrowserGlobalErrorListeners(), checks],
}).catch((error) => console.error(error));
