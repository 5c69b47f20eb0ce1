import { inject } from '@angular/core';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { action, type Action } from '../../core/requests/action';
import { BureauService, type CheckLedger } from './bureau.service';
import type { CheckTable } from './check-table';

/** The table that `TablePage` shows and passes to `SummaryPage`. */
export interface OpenTable {
  ledger: CheckLedger;
  table: CheckTable;
  /** The open `TablePage`. */
  page: Page<void>;
  submission: Action<[]>;
}

/**
 * Creates the action that submits the table, for `TablePage` and `SummaryPage`. If `CheckTable.check` finds a problem,
 * goes back to `TablePage` and scrolls to the problem.
 */
export function submission(getTable: () => OpenTable | undefined): Action<[]> {
  const bureau = inject(BureauService);
  const nav = inject(NavService);
  const page = inject(Page);
  const util = inject(UtilService);

  const submit = action(({ ledger, table }: OpenTable) => bureau.submit(ledger.id, table), {
    cover: '提交中',
    changes: 'bureau',
    // Also shown after the user has left: the stamped documents are still missing.
    afterSuccess: () => util.ionAlert('提交成功，请尽快上报相应盖章文件'),
    done: () => page.close(),
  });

  // Colleagues may have answered the missing items.
  const merge = action(readItems, {
    // Nothing is being sent yet, so users who go back are asked the page's own question.
    cover: null,
    done: async (items, form) => {
      form.table.merge(items ?? []);
      const problem = form.table.check();
      if (problem) {
        util.presentToast(problem);
        await nav.popTo(page);
        return form.table.scrollToProblem();
      }
      const sure = await util.ask({
        header: '确认提交',
        message: '是否确认提交，提交后不可修改',
        cancel: '否',
        ok: '是',
      });
      if (sure) await submit.run(form);
    },
  });

  /** Resolves with undefined if the user closes the cover or another page opens meanwhile. */
  async function readItems({ ledger }: OpenTable) {
    const front = nav.front();
    if (!(await page.readyToSend())) return undefined;
    const uncover = util.presentLoading();
    const items = await bureau.readItems(ledger.id);
    return uncover() && nav.front() === front ? items : undefined;
  }

  return {
    busy: merge.busy,
    async run(): Promise<void> {
      const form = getTable();
      if (form) await merge.run(form);
    },
  };
}
