import { provideCheckNoChangesConfig } from '@angular/core';

/** Reports a value that a template shows and that changed without a signal. */
export const checks = [provideCheckNoChangesConfig({ exhaustive: true, interval: 300 })];

/** Where a block is tried out until a feature's page uses it. */
export const TRIAL_PAGES = {
  MediaTrialPage: () => import('../testing/media-trial.page').then((m) => m.MediaTrialPage),
};
