/*
 * Loads a record for a page and reloads it when a notification is tapped. It calls `inject` and
 * `effect`, so it must run in an injection context, such as a field initializer.
 */
import { effect, inject, untracked } from '@angular/core';
import { loaded, type Loaded } from '../../components/page/loaded';
import { UtilService } from '../../core/dialogs/util.service';
import { Page, whenNotificationTapped } from '../../core/navigation/page';
import type { RecordKind } from './record-kind';
import { RecordService, type SchoolRecord } from './record.service';

/** Loads the record of a page. If the record doesn't exist, shows a toast and closes the page. */
export function openRecord(kind: () => RecordKind, id: () => string): Loaded<SchoolRecord | undefined> {
  const page = inject(Page);
  const records = inject(RecordService);
  const util = inject(UtilService);
  const record = loaded(id, (id) => records.read(kind(), id));

  function closeMissing(): void {
    util.presentToast('不存在该记录或已被删除');
    void page.close();
  }

  // Missing data counts only after a load that ended without a message, and only while the page is
  // shown. `untracked` keeps signals read while closing from triggering the effect again.
  effect(() => {
    const { data, loading, message } = record;
    if (!loading() && !message() && !data() && page.shown()) untracked(closeMissing);
  });
  whenNotificationTapped(() => void record.reload());
  return record;
}
