import { ChangeDetectionStrategy, Component, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Attachments } from '../../components/files/attachments.component';
import { PageHeader } from '../../components/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { DownloadService } from '../../core/files/download.service';
import { Page } from '../../core/navigation/page';
import { action } from '../../core/requests/action';
import { strUrlToList } from '../../core/texts/texts';
import { BureauService, type CheckLedger } from './bureau.service';
import { documentPreview } from './document-preview';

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
  readonly page = inject<Page<readonly string[]>>(Page);
  readonly data = input.required<CheckLedger>();

  private readonly bureau = inject(BureauService);
  private readonly downloads = inject(DownloadService);
  private readonly util = inject(UtilService);

  protected readonly preview = documentPreview();
  protected readonly reported = linkedSignal<readonly string[]>(() => strUrlToList(this.data().attachmentUrl));
  protected readonly urls = linkedSignal(() => this.reported());

  protected readonly report = action((urls: readonly string[]) => this.bureau.reportDocuments(this.data().id, urls), {
    cover: '提交中',
    changes: 'bureau',
    afterSuccess: (_, urls) => this.page.setResult(urls),
    done: (_, urls) => {
      this.reported.set(urls);
      this.util.presentToast('上报成功');
      this.page.closeSoon(urls, 2000);
    },
  });

  constructor() {
    this.page.askBeforeLeaving(
      () =>
        this.urls().join() === this.reported().join() ||
        this.util.ask({ message: '盖章文件尚未上报，确定离开？', cancel: '取消' }),
    );
  }

  protected async askToReport(): Promise<void> {
    if (!(await this.page.readyToSend())) return;
    const urls = this.urls();
    if (!urls.length) return this.util.presentToast('请选择盖章文件');
    const sure = await this.util.ask({ message: '是否确认上报，上报后不可修改', cancel: '否', ok: '是' });
    if (sure) await this.report.run(urls);
  }

  protected download(): void {
    const { id, reportState, checkLedgerName: name } = this.data();
    if (reportState !== 'REPORTED') return this.util.presentToast('请先填写并提交检查内容');
    void this.downloads.offerExcel(`将${name}\n导出为Excel文档`, name, this.bureau.sheetUrl(id));
  }
}
