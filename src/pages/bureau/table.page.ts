/*
 * Loads a table of an inspection together with its answers, lets the user fill it in, and saves,
 * summarises or submits it. `load` joins two replies into one `OpenTable`, which the save action,
 * the submission and the summary page then share. Leaving goes through the question set in the
 * constructor, which may save first through `saveAnswers`.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import { refusedBecause, type Reply } from '../../core/requests/api.service';
import { RecordChanges } from '../../core/requests/record-changes';
import { BureauService } from './bureau.service';
import { CheckTable } from './check-table';
import { CheckTableView } from './check-table.component';
import { submission, type OpenTable } from './submission';

/** A table of an inspection, as a form or read-only. */
@Component({
  selector: 'app-table-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CheckTableView, IonContent, IonFooter, LoadStateComponent, PageHeader],
  template: `
    <ion-header [heading]="form.data()?.ledger?.checkLedgerName ?? '教育局检查表'" />
    <ion-content>
      @if (table(); as table) {
        <app-check-table [table]="table" [readOnly]="disableEdit()" />
      } @else {
        <app-load-state [of]="form" />
      }
    </ion-content>
    @if (table()) {
      <ion-footer class="actions">
        @if (!disableEdit()) {
          <button class="second" [disabled]="save.busy() || submission.busy()" (click)="saveAnswers()">暂存</button>
        }
        <button class="second" (click)="openSummary()">查看汇总</button>
        @if (!disableEdit()) {
          <button class="main" [disabled]="save.busy() || submission.busy()" (click)="submission.run()">提交</button>
        }
      </ion-footer>
    }
  `,
})
export class TablePage {
  readonly page = inject<Page<void>>(Page);
  readonly id = input.required<string>();
  readonly disableEdit = input(false);

  private readonly bureau = inject(BureauService);
  private readonly nav = inject(NavService);
  private readonly recordChanges = inject(RecordChanges);
  private readonly util = inject(UtilService);
  private readonly mayReportDanger = inject(ProfileService).checkPermission('danger:create');
  /**
   * Loaded apart from the table, so the form can appear before the names are there. `load` passes
   * on the `data` signal itself and not its present value.
   */
  private readonly areaNames = loaded(
    () => undefined,
    () => this.bureau.areaNames(),
  );

  protected readonly form = loaded(
    () => this.id(),
    (id) => this.load(id),
  );
  /** The table; undefined if it has no entries. */
  protected readonly table = computed(() => {
    // A table with 0 entries gives undefined, so the template shows the load state without the
    // footer instead of an empty form.
    const { table } = this.form.data() ?? {};
    return table?.entries.length ? table : undefined;
  });

  protected readonly save = action(({ ledger, table }: OpenTable) => this.bureau.save(ledger.id, table), {
    cover: '暂存中',
    changes: 'bureau',
    done: () => this.util.presentToast('暂存成功'),
  });
  /**
   * Reads the form at each run, because nothing is loaded yet when this field is set. Until then a
   * run does nothing.
   */
  protected readonly submission = submission(() => this.form.data());

  constructor() {
    this.page.askBeforeLeaving(async () => {
      // True lets the page close. The answer has three cases: yes saves and closes if nothing is
      // left unsaved, no closes at once, and a question dismissed without an answer gives false,
      // so the page stays open.
      if (!this.hasChanges()) return true;
      const wantsToSave = await this.util.askYesOrNo('是否暂存当前修改');
      return wantsToSave ? this.saveAnswers() : wantsToSave === false;
    });
  }

  /** Returns false if answers would be lost on closing. */
  protected async saveAnswers(): Promise<boolean> {
    const form = this.form.data();
    // `sending` is checked after the wait, since another request may have started meanwhile.
    if (!form || !(await this.page.readyToSend()) || this.page.sending()) return false;
    const isEmpty = !form.table.answers().checkItems.length;
    if (isEmpty) this.util.presentToast('您还未填写任何内容');
    else await this.save.run(form);
    // Judged by the changes that remain, not by the result of `run`: if a save fails and the
    // changes are still there, this is false and the page stays open. An empty form has no answers
    // to lose, so it counts as done.
    return isEmpty || !this.hasChanges();
  }

  protected async openSummary(): Promise<void> {
    if (!(await this.page.readyToSend()) || this.page.sending()) return;
    await this.nav.push('BureauCheckPage', { form: this.form.data(), disableEdit: this.disableEdit() });
  }

  private hasChanges(): boolean {
    return !this.disableEdit() && !!this.table()?.hasChanges();
  }

  private async load(id: string): Promise<Reply<OpenTable>> {
    // The area names have a message instead of data, so they are requested again. This isn't
    // awaited, as the table can do without them.
    if (this.areaNames.message()) void this.areaNames.reload();
    // Both requests need just the id, so they run side by side. The ledger's failure is reported
    // first if both fail.
    const [ledger, items] = await Promise.all([this.bureau.readTable(id), this.bureau.readItems(id)]);
    if (!ledger.ok || !ledger.data) {
      // The inspection may have changed, so `TaskPage` must reload it.
      this.recordChanges.publish('bureau');
      return ledger.ok ? refusedBecause('检查任务不存在') : ledger;
    }
    if (!items.ok) return items;
    const table = CheckTable.of(items.data ?? [], {
      mayReportDanger: this.mayReportDanger,
      areaNames: this.areaNames.data,
    });
    // The page and the submission travel with the table, so that `SummaryPage` can submit it and
    // notice when this page closes.
    return { ok: true, data: { ledger: ledger.data, table, page: this.page, submission: this.submission } };
  }
}
