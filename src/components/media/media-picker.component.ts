import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  booleanAttribute,
  computed,
  inject,
  input,
  model,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, close, refresh } from 'ionicons/icons';
import { PICTURE, VIDEO, getMediaType } from '../../core/device/media-kinds';
import { UtilService } from '../../core/dialogs/util.service';
import { CaptureService } from '../../core/files/capture.service';
import { UploadService } from '../../core/files/upload.service';
import { Page, beforeSending } from '../../core/navigation/page';
import { PreviewService } from './preview.service';
import { ThumbnailComponent } from './thumbnail.component';
import { Upload, uploadedValues, uploadsFor, type Uploads } from './uploads';

addIcons({ add, close, refresh });

/**
 * Lets the user add photos and videos to a form: `<app-media-picker [(media)]="photos" />`. `photos` contains the URLs
 * of the uploaded files. Submitting the form waits for running uploads.
 *
 * Removing the picker with `@if` cancels its uploads. Hide the picker with `hidden` instead, or pass `uploads`.
 */
@Component({
  selector: 'app-media-picker',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, ThumbnailComponent],
  templateUrl: './media-picker.component.html',
  styleUrls: ['./tiles.css', './media-picker.component.css'],
})
export class MediaPickerComponent {
  readonly media = model<readonly string[]>([]);
  /** Replaces `media`. These uploads continue without the picker, so the page must call `waitForUploads`. */
  readonly uploads = input<Uploads<string>>();
  readonly max = input(6);
  readonly allowAdd = input(true, { transform: booleanAttribute });
  readonly allowDelete = input(true, { transform: booleanAttribute });
  readonly allowVideo = input(true, { transform: booleanAttribute });
  /** Whether to treat every URL as a picture or video, even without a known suffix. */
  readonly assumeMedia = input(false, { transform: booleanAttribute });
  /** The question to ask before an attachment is deleted. */
  readonly question = input<string | ((url: string) => string)>('');

  /** Resolves when the chosen files are shown as tiles. */
  private reading?: Promise<void>;
  private readonly ownUploads: Uploads<string>;
  private readonly usedUploads = computed(() => this.uploads() ?? this.ownUploads);
  /** The pictures and videos. Documents stay in the value, but aren't shown. */
  protected readonly tiles = computed(() => this.usedUploads()().filter((tile) => this.assumeMedia() || kindOf(tile)));
  protected readonly remaining = computed(() => this.max() - this.tiles().length);

  private readonly capture = inject(CaptureService);
  private readonly uploadService = inject(UploadService);
  private readonly preview = inject(PreviewService);
  private readonly util = inject(UtilService);
  private readonly page = inject(Page, { optional: true });

  private destroyed = false;

  constructor() {
    // Requests of the page also wait for chosen files whose upload hasn't started.
    beforeSending(async () => {
      await Promise.allSettled([this.reading]);
      return true;
    });
    this.ownUploads = uploadsFor(this.media, (urls) => this.media.set(urls));
    inject(DestroyRef).onDestroy(() => {
      this.destroyed = true;
      const unfinished = this.ownUploads().some(({ running }) => running());
      this.ownUploads().forEach((tile) => tile.stop());
      this.ownUploads.set([]);
      if (unfinished && this.page?.shown()) this.util.presentToast('附件未上传完成，请重新添加');
    });
  }

  protected async addPicture(): Promise<void> {
    // The input `uploads` can change while the user chooses.
    const all = this.usedUploads();
    const take = await this.util.choose('', [
      { text: '拍照', value: async () => [await this.capture.takePhoto()] },
      ...(this.allowVideo() ? [{ text: '视频', value: async () => [await this.capture.captureVideo()] }] : []),
      { text: '从相册选取', value: () => this.capture.pickPhotos(this.remaining(), this.allowVideo() ? 101 : 100) },
    ]);
    if (take) await (this.reading = this.attach(take(), all));
  }

  private async attach(capture: Promise<(File | undefined)[]>, all: Uploads<string>): Promise<void> {
    const files = (await capture).filter((file) => file !== undefined);
    if (this.destroyed && all === this.ownUploads) return;
    const fitting = files.filter(({ name }) =>
      this.allowVideo() ? getMediaType(name) : getMediaType(name) === PICTURE,
    );
    if (fitting.length < files.length) this.util.presentToast('不支持该文件格式');
    const tiles = fitting.map((file) => new Upload(this.uploadService.prepareUpload(file), file));
    all.update((held) => [...held, ...tiles]);
    tiles.forEach((tile) => void this.send(tile, all));
  }

  protected name(tile: Upload<string>, index: number): string {
    return `${kindOf(tile) === VIDEO ? '视频' : '图片'}${index + 1}`;
  }

  protected tap(tile: Upload<string>): void {
    if (tile.failed()) void this.send(tile);
    const stored = this.tiles().filter(({ uploaded }) => uploaded());
    if (tile.uploaded()) this.preview.show(uploadedValues(stored), stored.indexOf(tile));
  }

  protected async remove(tile: Upload<string>): Promise<void> {
    const all = this.usedUploads();
    const address = tile.uploaded();
    if (address) {
      const question = this.question();
      const message = typeof question === 'string' ? question : question(address);
      if (!(await this.util.ask({ header: message ? '提示' : '确认删除?', message, cancel: '取消' }))) return;
    }
    all.update((held) => held.filter((one) => one !== tile));
    // Other components may still use uploads from the input.
    if (all === this.ownUploads) tile.stop();
  }

  private async send(tile: Upload<string>, all = this.usedUploads()): Promise<void> {
    if (!(await tile.send()) && !this.destroyed && all().includes(tile)) this.util.presentToast('上传失败！');
  }
}

function kindOf({ file, uploaded }: Upload<string>) {
  return getMediaType(file?.name ?? uploaded());
}
