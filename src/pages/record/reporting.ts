/*
 * Bundles the rights, reporting, scanning and cancelling that the record lists share. It takes the
 * kind as a function, so each call uses the current one. As it calls `inject`, it must itself be
 * called while a component is being created, for example in a field initialiser.
 */
import { inject } from '@angular/core';
import { AccountService } from '../../core/account/account.service';
import { grantedRights } from '../../core/account/rights';
import { UtilService } from '../../core/dialogs/util.service';
import { revoking } from '../../core/features/revoking';
import { NavService, type ParamsOf } from '../../core/navigation/nav.service';
import { ReportScanService } from '../../core/scan/report-scan.service';
import type { RecordKind } from './record-kind';
import type { SchoolRecord } from './record.service';

/** Returns the functions that `RecordListPage` and `RecordTodoPage` share. */
export function reporting(kind: () => RecordKind) {
  const account = inject(AccountService);
  const nav = inject(NavService);
  const scanner = inject(ReportScanService);
  const util = inject(UtilService);
  // The quick right is asked for only if the kind has a quick form, so `rights` can't contain it
  // for other kinds.
  const rights = grantedRights(
    () => kind().rightPrefix,
    () => [...(['create', 'cancel', 'dispatch'] as const), ...(kind().quick ? (['quick'] as const) : [])],
  );

  function open(params: ParamsOf<'DangerReportPage'> = {}): Promise<void> {
    return nav.push(`${kind().pagePrefix}ReportPage`, params);
  }

  return {
    rights,
    mayScan: () => rights().has('create') || rights().has('quick'),

    async report(quick: boolean): Promise<void> {
      const uncover = util.presentLoading();
      // Asks about the right again on each click, for example 'equipment.record:quick', instead of
      // relying on `rights`.
      const allowed = await account.validatePermission(`${kind().rightPrefix}:${quick ? 'quick' : 'create'}`);
      // Must come after the check. A falsy result ends the method without a message or a new page.
      if (!uncover()) return;
      const quickPage = quick && kind().quick;
      if (!allowed) util.presentToast('用户暂时没有此权限');
      else if (quickPage) await nav.push(`${quickPage.pagePrefix}ReportQuickPage`);
      else await open();
    },

    async scan(): Promise<void> {
      const scanned = await scanner.scan(kind().scanKind, kind().isAboutDevices);
      // Without a scan result, no form opens. Otherwise the result preselects the form's inputs.
      if (scanned) await open(scanned);
    },

    /** `memberIds` are the user's member ids in the schools whose records are listed. */
    mayCancel({ state, createBy, readState }: SchoolRecord, memberIds: readonly string[], isTodo = false): boolean {
      const granted = rights();
      if (state !== 'CREATED' || !granted.has('cancel')) return false;
      // Only dispatchers have new disputes among their to-dos.
      if (granted.has('dispatch') || (isTodo && kind().cancelUntilRead)) return true;
      // Other users may cancel only their own records. Kinds with `cancelUntilRead` allow this
      // until the record is read, and the rest require the right to create. Without `createBy`,
      // the text is 'undefined', which matches no real member id.
      return memberIds.includes(`${createBy}`) && (kind().cancelUntilRead ? !readState : granted.has('create'));
    },

    cancel: revoking<SchoolRecord>(() => kind().id, '确定撤销这条上报信息?'),
  };
}
