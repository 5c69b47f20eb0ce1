/*
 * Lets the user replace the avatar and opens a modal for the text fields. A picture goes from the
 * camera or album through the upload to `OwnAccountService.update`, which also writes it to
 * `ProfileService`, the source of `user` here.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../components/page/page-header.component';
import { Avatar } from '../../components/rows/avatar.component';
import { UtilService } from '../../core/dialogs/util.service';
import { CaptureService } from '../../core/files/capture.service';
import { UploadService } from '../../core/files/upload.service';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import { CONNECTION_LOST, type Reply } from '../../core/requests/api.service';
import { OwnAccountService } from './own-account.service';

@Component({
  selector: 'app-personal-info-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, IonContent, PageHeader],
  templateUrl: './personal-info.page.html',
})
export class PersonalInfoPage {
  private readonly nav = inject(NavService);
  private readonly capture = inject(CaptureService);
  private readonly upload = inject(UploadService);
  private readonly account = inject(OwnAccountService);
  private readonly util = inject(UtilService);
  protected readonly user = inject(ProfileService).user;

  private readonly updateAvatar = action(
    async (picture: File): Promise<Reply<unknown>> => {
      const store = this.upload.prepareUpload(picture);
      // `void` turns a failed upload into undefined after logging it. The code below then builds a
      // failed reply by hand, so that `failed` handles both a broken upload and a rejected update.
      const avatar = await store().catch((error) => void console.debug('upload:', error));
      return avatar
        ? this.account.update({ avatar })
        : { ok: false, refused: false, status: 0, message: CONNECTION_LOST };
    },
    {
      cover: '上传中',
      // Ignores the reply, so the user sees the same text whichever of the two steps failed.
      failed: () => this.util.presentToast('上传失败'),
    },
  );

  protected modify(type: 'nickName' | 'realName' | 'address'): void {
    void this.nav.modal('ModifyInfoPage', { type });
  }

  protected async addAvatar(): Promise<void> {
    // The values are functions, so the camera or album opens only after a choice. Without a choice
    // `take` is undefined, and an empty album selection gives an undefined first element; either
    // way nothing is uploaded.
    const take = await this.util.choose('头像', [
      { text: '拍照', value: () => this.capture.takePhoto() },
      { text: '从相册中选择', value: async () => (await this.capture.pickPhotos(1, 100))[0] },
    ]);
    const picture = await take?.();
    if (picture) await this.updateAvatar.run(picture);
  }
}
