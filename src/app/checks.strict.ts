import { provideCheckNoChangesConfig } from '@angular/core';

/** Reports a value that a template shows and that changed without a signal. */
export const checks = [provideCheckNoChangesConfig({ exhaustive: true, interval: 300 })];
