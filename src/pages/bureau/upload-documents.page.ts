/*
 * Lets the user pick the stamped documents of a table and report them. `reported` holds what is
 * stored according to the latest ledger, and `urls` is the user's editable list, merged again
 * whenever `reported` changes. `askToReport` takes both lists, asks for confirmation and runs
 * `report`, which closes the page with the reported addresses as its result.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Attachments } from '../../components/files/attachments.component';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { DownloadService } from '../../core/files/download.service';
import { Page } from '../../core/navigation/page';
import { action } from '../../core/requests/action';
import { mergeChanges } from '../../core/requests/merge-changes';
import { strUrlToList } from '../../core/texts/texts';
import { BureauService, TABLE_FIRST, type CheckLedger } from './bureau.service';
import { documentPreview } from './document-preview';
import { latestTable } from './latest-table';

type Urls = readonly string[];

@Component({
  selector: 'app-upload-documents-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Attachments, IonContent, IonFooter, PageHeader],
  template: `
    <ion-header heading="上传盖章文件" />
    <ion-content>
      <div class="card padded">
        <button class="second" (click)="download()">下载登记表</button>
        <app-attachments [allowVideo]="false" [(urls)]="urls" (open)="preview($event)" />
        <p class="soft small">
          仅支持jpg等图片格式，最多可上传6个盖章文件，移动端暂不支持pdf上传，如有需要可到后台上传。<br />确认上报后不可修改。
        </p>
      </div>
    </ion-content>
    <ion-footer class="actions">
      <button class="main" [disabled]="report.busy()" (click)="askToReport()">上报</button>
    </ion-footer>
  `,
  styles: `
    div {
      display: grid;
      gap: var(--edge);
    }
  `,
})
export class UploadDocumentsPage {
  /** The page's result: the addresses of the reported documents. */
  readonly page = inject<Page<Urls>>(Page);
  readonly data = input.required<CheckLedger>();

  private readonly bureau = inject(BureauService);
  private readonly downloads = inject(DownloadService);
  private readonly util = inject(UtilService);

  protected readonly preview = documentPreview();
  private readonly table = latestTable(this.data);
  private readonly reported = computed<Urls>(() => strUrlToList(this.table().attachmentUrl));
  /** The documents to report, with those that colleagues have reported since the page was opened. */
  protected readonly urls = linkedSignal<Urls, Urls>({
    source: this.reported,
    computation: (now, previous) => {
      // At first there is nothing of the user's to keep.
      if (!previous) return now;
      // A three-way merge. If [a] was reported, the user made it [a, b] and a colleague stored [a,
      // c], then `original` is [a], `mine` is [a, b] and `stored` is [a, c], so both additions can
      // be told from removals. The maps use the addresses as keys, and the value true has no
      // meaning.
      const [stored, original, mine] = [now, previous.source, previous.value].map(
        (urls) => new Map(urls.map((url) => [url, true])),
      );
      return [...mergeChanges(stored!, { original: original!, mine: mine! }).keys()];
    },
  });
  /** If a reply was lost, the service may have stored these documents. */
  private readonly sentVersions: Urls[] = [];

  protected readonly report = action(
    (urls: Urls, reported: Urls) => {
      // Recorded before sending, so that this version is known even if no reply arrives.
      this.sentVersions.push(urls);
      // Passes each version the service may hold by now. After a lost reply for [a], a second try
      // with [a, b] passes the reported list, [a] and [a, b].
      return this.bureau.reportDocuments(this.data().id, urls, [reported, ...this.sentVersions]);
    },
    {
      cover: '提交中',
      changes: 'bureau',
      // Set apart from `done`, so that the result is there even if the user has already left.
      afterSuccess: (_, urls) => this.page.setResult(urls),
      done: (_, urls) => {
        this.util.presentToast('上报成功');
        this.page.closeSoon(urls, 2000);
      },
    },
  );

  constructor() {
    this.page.askBeforeLeaving(
      () =>
        this.urls().join() === this.reported().join() ||
        this.util.ask({ message: '盖章文件尚未上报，确定离开？', cancel: '取消' }),
    );
  }

  protected async askToReport(): Promise<void> {
    if (!(await this.page.readyToSend())) return;
    // Both lists are read before the question, so what is sent is what the user confirmed, along
    // with the reported list it was based on.
    const urls = this.urls();
    const reported = this.reported();
    if (!urls.length) return this.util.presentToast('请选择盖章文件');
    const sure = await this.util.ask({ message: '是否确认上报，上报后不可修改', cancel: '否', ok: '是' });
    if (sure) await this.report.run(urls, reported);
  }

  protected download(): void {
    // Uses the latest ledger, since the table may have been submitted after this page received
    // `data`.
    const { id, reportState, checkLedgerName: name } = this.table();
    if (reportState !== 'REPORTED') return this.util.presentToast(TABLE_FIRST);
    void this.downloads.offerExcel(`将${name}\n导出为Excel文档`, name, this.bureau.sheetUrl(id));
  }
}
