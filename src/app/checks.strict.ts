/*
 * Makes the journeys' build stricter and easier to drive: it checks templates every 300 ms, and
 * puts a function on `window` that returns a service by its short name.
 */
import { inject, Injector, provideCheckNoChangesConfig, provideEnvironmentInitializer, type Type } from '@angular/core';

/** Services that journeys call directly, through `window.service`. */
const SERVICES: Record<string, () => Promise<Type<unknown>>> = {
  // The imports are dynamic, so a service's code is requested only when a journey asks for it.
  account: () => import('../core/account/account.service').then((m) => m.AccountService),
  capture: () => import('../core/files/capture.service').then((m) => m.CaptureService),
  download: () => import('../core/files/download.service').then((m) => m.DownloadService),
  socket: () => import('../core/requests/socket.service').then((m) => m.SocketService),
  upload: () => import('../core/files/upload.service').then((m) => m.UploadService),
  http: () => import('../core/requests/http.service').then((m) => m.HttpService),
};

export const checks = [
  /** Reports an error if a value in a template changes without a signal. */
  provideCheckNoChangesConfig({ exhaustive: true, interval: 300 }),
  provideEnvironmentInitializer(() => {
    // `inject` works only while the initializer runs, so the injector is kept for the later calls.
    const injector = inject(Injector);
    const service = async (name: string) => injector.get((await SERVICES[name]?.()) as Type<unknown>);
    Object.assign(window, { service });
  }),
];
