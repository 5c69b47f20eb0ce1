import { inject } from '@angular/core';
import { UtilService } from '../core/dialogs/util.service';
import { Page } from '../core/navigation/page';
import { action, type Action } from '../core/requests/action';
import type { Once } from '../core/requests/once';
import { whenSent, type Changes } from '../core/requests/sent';
import type { LoadState } from './loaded';
import type { StageInSight } from './stage-bar.component';

/** Takes the record that a page is about a step on, and leaves the page after `delay`. */
export function stepOn(
  app: () => Changes,
  record: LoadState,
  request: () => Promise<Once<unknown> | undefined> | Once<unknown> | undefined,
  {
    said = '提交成功',
    delay = 0,
    stage,
    ...options
  }: { cover: string | null; lacks?: () => string | undefined; said?: string; delay?: number; stage?: StageInSight },
): Action<[]> {
  const page = inject(Page);
  const util = inject(UtilService);
  // A page above may have been about the same record.
  whenSent(app, ({ here }) => here || void record.reload());
  return action(request, {
    ...options,
    changes: app,
    done: () => {
      util.presentToast(said);
      page.closeSoon(undefined, delay);
    },
    failed: ({ refused, message }) => {
      util.presentToast(message);
      if (!refused) return;
      // Somebody else may have been quicker: the page then shows how far the record has come.
      const reading = record.reload();
      void stage?.keepDuring(reading);
    },
  });
}
