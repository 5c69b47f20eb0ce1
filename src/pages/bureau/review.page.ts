/*
 * Lets the user correct the failed entries of a table on a copy, so that the table itself stays
 * unchanged until the corrections are complete. Both the save button and the question on leaving
 * go through `apply`, which checks the copy and then writes it back.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, untracked } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';
import type { CheckTable } from './check-table';
import { CheckTableView } from './check-table.component';

/** The failed entries of a table, to correct before the submission. */
@Component({
  selector: 'app-review-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [CheckTableView, IonContent, IonFooter, PageHeader],
  template: `
    <ion-header heading="不通过项" />
    <ion-content>
      @if (copy(); as table) {
        <app-check-table [table]="table" [readOnly]="disableEdit()" />
      } @else {
        <p class="empty">没有数据</p>
      }
    </ion-content>
    @if (copy() && !disableEdit()) {
      <ion-footer class="actions">
        <button class="main" (click)="save()">保存</button>
      </ion-footer>
    }
  `,
})
export class ReviewPage {
  readonly table = input<CheckTable>();
  readonly disableEdit = input(false);

  private readonly page = inject(Page);
  private readonly util = inject(UtilService);

  protected readonly copy = computed(() => {
    const table = this.table();
    // `copyFailed` reads the answers and notes of the table. If they were tracked, a change to the
    // table would create a new copy and drop the corrections made so far.
    return untracked(() => table?.copyFailed());
  });

  constructor() {
    this.page.askBeforeLeaving(async () => {
      // The copy compares itself with its state when it was created, so only corrections made here
      // count.
      if (this.disableEdit() || !this.copy()?.hasChanges()) return true;
      const wantsToSave = await this.util.askYesOrNo('是否保存当前修改');
      // Only an explicit `false` discards the corrections. Any other answer but yes keeps the page
      // open, and so does a yes if the copy is incomplete.
      return wantsToSave ? this.apply() : wantsToSave === false;
    });
  }

  protected async save(): Promise<void> {
    if (await this.apply()) await this.page.close();
  }

  /** Applies the corrections if they are complete. Returns whether they were applied. */
  private async apply(): Promise<boolean> {
    const copy = this.copy();
    if (!copy) return false;
    const ready = await this.page.readyToSend(
      () => copy.check(),
      (problem) => {
        this.util.presentToast(problem);
        // Relies on `check` having run on this same copy, because that call stores the problem to
        // scroll to.
        copy.scrollToProblem();
      },
    );
    if (ready) this.table()?.apply(copy);
    return ready;
  }
}
