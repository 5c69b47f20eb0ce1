import { inject } from '@angular/core';
import { action } from '../../core/action';
import { Page } from '../../core/page';
import { Sent } from '../../core/sent';
import { UtilService } from '../../core/util.service';
import { BureauService, type CheckLedger } from './bureau.service';
import type { CheckTable, LedgerSubmission } from './check-table';

/** A table that is open to be filled in, as its pages share it. */
export interface OpenTable {
  ledger: CheckLedger;
  table: CheckTable;
  /** On which it is filled in. */
  page: Page<void>;
}

/** Hands a table in, from its own page or from its summary, which `faulty` leaves for what still lacks something. */
export function submission(open: () => OpenTable | undefined, faulty?: () => Promise<void>) {
  const bureau = inject(BureauService);
  const page = inject(Page);
  const sent = inject(Sent);
  const util = inject(UtilService);

  const submit = action(
    ({ ledger }: OpenTable, answers: LedgerSubmission) => bureau.send(ledger.id, 'submit', answers),
    {
      cover: '提交中',
      // Also when the user has gone on: the table can't be changed any more, and its task shows what is next.
      entails: (_, { page: origin }) => {
        sent.publish('bureau');
        void origin.close();
        void util.ask({ message: '提交成功，请尽快上报相应盖章文件', ok: '确认' });
      },
      done: () => page.close(),
    },
  );

  return {
    busy: submit.busy,
    async run(): Promise<void> {
      const held = open();
      if (!held || submit.busy() || !(await page.readyToSend())) return;
      const problem = held.table.check();
      if (problem) {
        util.presentToast(problem);
        await faulty?.();
        held.table.showFaulty();
        return;
      }
      const sure = await util.ask({
        ...{ header: '确认提交', message: '是否确认提交，提交后不可修改' },
        ...{ cancel: '否', ok: '是' },
      });
      // What is still being put aside would undo it.
      if (sure && !page.sending()) await submit.run(held, held.table.answers());
    },
  };
}
