/*
 * Shows the stamped documents of a check ledger and lets users with the right change them. The
 * ledger passed in `data` is replaced by its stored version once that is loaded, and its
 * `attachmentUrl` is split into `urls`. Uploading hands the current list to `BureauAttachmentPage`
 * and shows the list that comes back.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Attachments } from '../../components/files/attachments.component';
import { PageHeader } from '../../components/page/page-header.component';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { strUrlToList } from '../../core/texts/texts';
import type { CheckLedger } from './bureau.service';
import { documentPreview } from './document-preview';
import { latestTable } from './latest-table';

@Component({
  selector: 'app-documents-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Attachments, IonContent, IonFooter, PageHeader],
  template: `
    <ion-header heading="教育局检查盖章文件" />
    <ion-content>
      @if (urls().length) {
        <div class="card padded">
          <app-attachments readOnly [urls]="urls()" (open)="preview($event)" />
        </div>
      } @else {
        <p class="empty">未上传盖章文件</p>
      }
    </ion-content>
    @if (mayEdit()) {
      <ion-footer class="actions">
        <button class="second" (click)="page.close()">返回</button>
        <button class="main" (click)="upload()">上传盖章文件</button>
      </ion-footer>
    }
  `,
})
export class DocumentsPage {
  readonly page = inject<Page<void>>(Page);
  readonly data = input.required<CheckLedger>();
  readonly readOnly = input(false);

  private readonly nav = inject(NavService);
  /**
   * Read once when the page is created, while `readOnly` can still change `mayEdit` later.
   */
  private readonly hasRight = inject(ProfileService).checkPermission('bureau:process');

  protected readonly mayEdit = computed(() => this.hasRight && !this.readOnly());
  protected readonly preview = documentPreview();
  private readonly ledger = latestTable(this.data);
  /**
   * Has to be writable so that `upload` can show its result at once. When the ledger is read
   * again, its stored list replaces that value.
   */
  protected readonly urls = linkedSignal<readonly string[]>(() => strUrlToList(this.ledger().attachmentUrl));

  protected async upload(): Promise<void> {
    // The ledger may still hold the list from before an earlier upload, so the list on the screen
    // is passed instead.
    const data = { ...this.ledger(), attachmentUrl: this.urls().join() };
    const urls = await this.nav.open('BureauAttachmentPage', { data });
    // Without a result the list stays as it is. An empty array is truthy, so it clears the list.
    if (urls) this.urls.set(urls);
  }
}
