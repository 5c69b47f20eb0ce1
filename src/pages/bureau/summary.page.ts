/*
 * Shows the result of a table before it is submitted: how many items were checked, how many
 * failed, and the attached documents. `TablePage` passes its `OpenTable` as `form`, so both pages
 * work on the same `CheckTable` object, and the button here runs the submission that `TablePage`
 * created. With `disableEdit`, the documents and the submit button are left out.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Attachments } from '../../components/files/attachments.component';
import { PageHeader } from '../../components/page/page-header.component';
import { DownloadService } from '../../core/files/download.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { strUrlToList } from '../../core/texts/texts';
import type { OpenTable } from './submission';

@Component({
  selector: 'app-summary-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Attachments, IonContent, IonFooter, PageHeader],
  template: `
    <ion-header [heading]="form()?.ledger?.title || '教育局检查登记表'" />
    <ion-content>
      <div class="card">
        <h2 class="block">检查结果</h2>
        <div class="row">检查项：{{ form()?.table?.entries?.length ?? 0 }} 项</div>
        <div class="row">
          <span class="grow">不通过项：{{ failed() }} 项</span>
          @if (failed()) {
            <button class="link" (click)="review()">查看不通过项</button>
          }
        </div>
      </div>
      @if (!disableEdit() && documents().length) {
        <div class="card padded">
          <app-attachments readOnly [urls]="documents()" (open)="downloads.offerFile($event)" />
        </div>
      }
    </ion-content>
    @if (!disableEdit() && form(); as open) {
      <ion-footer class="actions">
        <button class="main" [disabled]="open.submission.busy()" (click)="open.submission.run()">确认提交</button>
      </ion-footer>
    }
  `,
})
export class SummaryPage {
  readonly form = input<OpenTable>();
  readonly disableEdit = input(false);

  protected readonly downloads = inject(DownloadService);
  private readonly nav = inject(NavService);
  private readonly page = inject(Page);

  /**
   * Also decides whether the button to review appears: 0, which is the result without a `form`
   * too, hides it.
   */
  protected readonly failed = computed(() => this.form()?.table.failed().length ?? 0);
  protected readonly documents = computed(() => strUrlToList(this.form()?.ledger.attachmentUrl));

  constructor() {
    // Closes together with `TablePage` after the submission.
    effect(() => {
      // The comparison with false is deliberate: without a `form` the left side is undefined, and
      // the page must then stay open.
      if (this.form()?.page.isOpen() === false) void this.page.close();
    });
  }

  protected review(): void {
    // Hands over the table object itself, so the answers shown there include those not yet saved.
    void this.nav.push('BureauViewPage', { table: this.form()?.table, disableEdit: this.disableEdit() });
  }
}
