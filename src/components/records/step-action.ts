import { inject } from '@angular/core';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';
import { action, type Action } from '../../core/requests/action';
import type { Once } from '../../core/requests/once';
import { whenChanged, type ChangedApps } from '../../core/requests/record-changes';
import type { LoadState } from '../page/loaded';
import type { ShownStage } from './stage-bar.component';

/**
 * Creates the `action` that moves a record to its next stage. Closes the page `delay` milliseconds after a success, and
 * reloads the record after a refusal.
 */
export function stepAction(
  app: () => ChangedApps,
  record: LoadState,
  request: () => Promise<Once<unknown> | undefined> | Once<unknown> | undefined,
  {
    successText = '提交成功',
    delay = 0,
    stage,
    ...options
  }: {
    cover: string | null;
    validate?: () => string | undefined;
    successText?: string;
    delay?: number;
    stage?: ShownStage;
  },
): Action<[]> {
  const page = inject(Page);
  const util = inject(UtilService);
  // Loads the record again if another page may have changed it.
  whenChanged(app, ({ sentHere }) => sentHere || void record.reload());
  return action(request, {
    ...options,
    changes: app,
    done: () => {
      util.presentToast(successText);
      page.closeSoon(undefined, delay);
    },
    failed: ({ refused, message }) => {
      util.presentToast(message);
      if (!refused) return;
      // Another user may have taken the step already.
      const reading = record.reload();
      void stage?.keepDuring(reading);
    },
  });
}
