/*
 * Shows an inspection with its tables and carries out the school's steps: joining, opening tables
 * and documents, and reporting the whole. The loaded `task` feeds `status` for the main button and
 * `tables` for the rows, both through `getTaskControl`. Joining and reporting announce a change of
 * `bureau`, the same key that makes this page reload, so the buttons follow the new state.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { roleOf } from '../../core/features/features';
import { NavService } from '../../core/navigation/nav.service';
import { Page, whenNotificationTapped } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import { refusedBecause } from '../../core/requests/api.service';
import { whenShownOrChanged } from '../../core/requests/record-changes';
import { BureauService, type CheckLedger } from './bureau.service';
import { DOCUMENT_STATES, TABLE_STATES } from './states';
import { getTaskControl } from './task-control';

/** An inspection with its tables, and the buttons for the school's next step. */
@Component({
  selector: 'app-task-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, IonContent, IonFooter, LoadStateComponent, PageHeader],
  templateUrl: './task.page.html',
  styleUrl: './task.page.css',
})
export class TaskPage {
  readonly page = inject<Page<void>>(Page);
  readonly id = input.required<string>();
  readonly readOnly = input(false);

  private readonly bureau = inject(BureauService);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);

  protected readonly task = loaded(
    () => this.id(),
    async (id) => {
      const reply = await this.bureau.readTask(id);
      // A successful reply without data would leave the page blank, so it is turned into a refusal
      // with a message.
      if (reply.ok && !reply.data) return refusedBecause('任务查询失败或已被删除');
      if (reply.ok || !reply.refused) return reply;
      // Just refusals get this text. Other failures were returned above with their own message.
      return { ...reply, message: '暂无权限，请联系教育局管理员配置权限' };
    },
  );
  /**
   * Starts with the input and follows it, but can be overwritten, which a tapped notification
   * needs.
   */
  private readonly isReadOnly = linkedSignal(this.readOnly);
  protected readonly status = computed(() => {
    const { taskState, joinState } = this.task.data() ?? {};
    // While the inspection is loading, both states are undefined, so the last rule applies and the
    // status is 0.
    return this.isReadOnly() ? 'readOnly' : getTaskControl(taskState, joinState).taskStatus;
  });
  /**
   * Combines the inspection's states with each table's own. States without a tag are filtered out.
   * Returned documents still exist, so `hasDocuments` is true for FALLBACK although the tag says
   * they are not uploaded.
   */
  protected readonly tables = computed(() =>
    (this.task.data()?.ledgers ?? []).map((ledger) => ({
      ledger,
      control: this.controlOf(ledger),
      tags: [TABLE_STATES[ledger.reportState], DOCUMENT_STATES[ledger.attachmentState]].filter((tag) => !!tag),
      hasDocuments: ['REPORTED', 'FALLBACK'].includes(ledger.attachmentState),
    })),
  );

  protected readonly join = action(() => this.bureau.join(this.id()), {
    cover: '',
    changes: 'bureau',
    failed: (reply) => this.showFailure(reply),
  });

  protected readonly report = action(
    () => {
      const tables = this.task.data()?.ledgers ?? [];
      // Both the table and its documents must be reported: REPORTED with NEW is still incomplete.
      // `some` is false for an empty list, so the number of tables is checked separately below.
      const isIncomplete = tables.some(
        (table) => table.reportState !== 'REPORTED' || table.attachmentState !== 'REPORTED',
      );
      if (tables.length && !isIncomplete) return this.bureau.reportTask(this.id());
      // A colleague may have completed the tables.
      void this.task.reload();
      // Returns undefined in place of a request, so nothing is sent.
      return void this.util.presentToast(tables.length ? '请完成任务后再提交' : '无相关任务');
    },
    {
      cover: '',
      changes: 'bureau',
      done: async () => {
        // Awaited, so the page stays until the user has dealt with the message.
        await this.util.ask({ message: '提交成功', ok: '确认' });
        await this.page.close();
      },
      failed: (reply) => this.showFailure(reply),
    },
  );

  constructor() {
    // Without `again` there is nothing to do, because `task` loads by itself at first.
    whenShownOrChanged(
      () => 'bureau',
      (again) => void (again && this.task.reload()),
    );
    // A tapped notification always opens the inspection for editing.
    whenNotificationTapped(() => {
      this.isReadOnly.set(false);
      // The page may already be open with old data, and changing `isReadOnly` alone wouldn't load
      // anything.
      void this.task.reload();
    });
  }

  protected async openTable({ id, domain }: CheckLedger, editable: boolean): Promise<void> {
    // The table page loads its data on opening, so the school must be switched first.
    await this.profile.changeDomain(domain, roleOf('bureau'));
    await this.nav.push('BureauDetailPage', { id, disableEdit: !editable });
  }

  protected async openDocuments(data: CheckLedger, editable: boolean): Promise<void> {
    await this.profile.changeDomain(data.domain, roleOf('bureau'));
    await this.nav.push('BureauAttachmentListPage', { data, readOnly: !editable });
  }

  private showFailure({ refused, message }: { refused: boolean; message: string }): void {
    this.util.presentToast(refused ? '处理失败，请重试' : message);
  }

  private controlOf({ reportState, attachmentState }: CheckLedger) {
    const { taskState, joinState } = this.task.data() ?? {};
    return getTaskControl(taskState, joinState, reportState, attachmentState);
  }
}
