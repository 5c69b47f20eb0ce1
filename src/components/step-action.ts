import { inject } from '@angular/core';
import { UtilService } from '../core/dialogs/util.service';
import { Page } from '../core/navigation/page';
import { action, type Action } from '../core/requests/action';
import type { Once } from '../core/requests/once';
import { whenChanged, type ChangedApps } from '../core/requests/record-changes';
import type { LoadState } from './loaded';
import type { ShownStage } from './stage-bar.component';

/**
 * Creates the `action` for a button that takes a record to its next step. The page closes `delay` milliseconds after a
 * success. After a refusal, the record is loaded again.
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
  // Loads the record again if another page has changed it.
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
      // The request may have been refused because another user has already taken the step.
      const reading = record.reload();
      void stage?.keepDuring(reading);
    },
  });
}
