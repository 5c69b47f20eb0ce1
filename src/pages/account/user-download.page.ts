/*
 * Lists the local download records and deletes them one by one. `loaded` gets the list from
 * `DownloadService` and offers the `reload` that `fileDel` calls after a deletion.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { DownloadService, type DownloadRecord } from '../../core/files/download.service';
import { ProfileService } from '../../core/profile.service';
import { ionDateFormate } from '../../core/texts/times';

/** Swiping a row reveals its delete button. */
@Component({
  selector: 'app-user-download-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadStateComponent, PageHeader],
  templateUrl: './user-download.page.html',
  styles: `
    .slide {
      display: flex;
      border-top: 1px solid var(--line);
      overflow-x: auto;
      scroll-snap-type: x mandatory;
      scrollbar-width: none;
    }
    .slide > * {
      flex: none;
      scroll-snap-align: start;
    }
    .danger {
      min-height: 100%;
      border-radius: 0;
    }
    .grow {
      overflow-wrap: anywhere;
    }
  `,
})
export class UserDownloadPage {
  protected readonly download = inject(DownloadService);
  private readonly util = inject(UtilService);

  /**
   * `user` goes to `loaded` only; the loader ignores it and calls `getLocalList` without
   * arguments.
   */
  protected readonly files = loaded(inject(ProfileService).user, () => this.download.getLocalList());
  /**
   * Templates reach only members of their class, so the imported function needs this field.
   */
  protected readonly time = (at: number) => ionDateFormate(at, 'yyyy/MM/dd HH:mm:ss');

  /**
   * Shows the file name in the question, so that the user can tell which row is meant. The toast
   * doesn't wait for the reload, and after a failed deletion the list isn't loaded again.
   */
  protected async fileDel(row: DownloadRecord): Promise<void> {
    const sure = await this.util.ask({ header: '确认删除', message: row.filename, cancel: '取消', ok: '确认' });
    if (!sure) return;
    const deleted = await this.download.delLocalFile(row);
    this.util.presentToast(deleted ? '删除成功' : '删除失败');
    if (deleted) await this.files.reload();
  }
}
