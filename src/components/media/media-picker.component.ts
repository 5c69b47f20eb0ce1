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
import { Upload, arrivedOf, uploadsBehind, type Uploads } from '../uploads';
import { PreviewService } from './preview.service';
import { ThumbnailComponent } from './thumbnail.component';

addIcons({ add, close, refresh });

/**
 * Collects the photos and clips of a form: `<app-media-picker [(media)]="photos" />`, with
 * `photos = signal<string[]>([])`. The value holds the addresses of what is stored; a server takes them as
 * `photos().join(',')`, and `strUrlToList` reads them back. Files upload at once, each on its tile. Whatever the page
 * sends through an `action` waits for them. Let it stay in the page (`hidden`, not `@if`) while it may be uploading, or
 * give it `uploads` of your own.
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
  /** In place of `media`: they outlive this picker, and their owner sees to it that nothing is sent without them. */
  readonly uploads = input<Uploads<string>>();
  readonly max = input(6);
  readonly allowAdd = input(true, { transform: booleanAttribute });
  readonly allowDelete = input(true, { transform: booleanAttribute });
  /** Without it the form takes pictures alone. */
  readonly allowVideo = input(true, { transform: booleanAttribute });
  /** There are no documents in the value: each address shows, whatever it ends in. */
  readonly pictures = input(false, { transform: booleanAttribute });
  /** What is asked before an attachment goes. */
  readonly question = input<string | ((url: string) => string)>('');

  /** What was just taken or chosen, until it stands among the tiles: a slow phone needs a while to read it. */
  private taking?: Promise<void>;
  private readonly own: Uploads<string>;
  private readonly all = computed(() => this.uploads() ?? this.own);
  /** Documents among the addresses stay in the value, and out of sight. */
  protected readonly tiles = computed(() => this.all()().filter((tile) => this.pictures() || kindOf(tile)));
  protected readonly room = computed(() => this.max() - this.tiles().length);

  private readonly capture = inject(CaptureService);
  private readonly store = inject(UploadService);
  private readonly preview = inject(PreviewService);
  private readonly util = inject(UtilService);
  private readonly page = inject(Page, { optional: true });

  private gone = false;

  constructor() {
    // Only then it is known which uploads are to be waited for.
    beforeSending(async () => {
      await Promise.allSettled([this.taking]);
      return true;
    });
    this.own = uploadsBehind(this.media, (urls) => this.media.set(urls));
    inject(DestroyRef).onDestroy(() => {
      this.gone = true;
      const lost = this.own().some(({ running }) => running());
      this.own().forEach((tile) => tile.stop());
      this.own.set([]);
      if (lost && this.page?.shown()) this.util.presentToast('附件未上传完成，请重新添加');
    });
  }

  protected async addPicture(): Promise<void> {
    // The picker may show something else by then.
    const all = this.all();
    const take = await this.util.choose('', [
      { text: '拍照', value: async () => [await this.capture.takePhoto()] },
      ...(this.allowVideo() ? [{ text: '视频', value: async () => [await this.capture.captureVideo()] }] : []),
      { text: '从相册选取', value: () => this.capture.pickPhotos(this.room(), this.allowVideo() ? 101 : 100) },
    ]);
    if (take) await (this.taking = this.attach(take(), all));
  }

  private async attach(capture: Promise<(File | undefined)[]>, all: Uploads<string>): Promise<void> {
    const files = (await capture).filter((file) => file !== undefined);
    if (this.gone && all === this.own) return;
    const fitting = files.filter(({ name }) =>
      this.allowVideo() ? getMediaType(name) : getMediaType(name) === PICTURE,
    );
    if (fitting.length < files.length) this.util.presentToast('不支持该文件格式');
    const tiles = fitting.map((file) => new Upload(this.store.storing(file), file));
    all.update((held) => [...held, ...tiles]);
    tiles.forEach((tile) => void this.send(tile, all));
  }

  protected name(tile: Upload<string>, index: number): string {
    return `${kindOf(tile) === VIDEO ? '视频' : '图片'}${index + 1}`;
  }

  protected tap(tile: Upload<string>): void {
    if (tile.failed()) void this.send(tile);
    const stored = this.tiles().filter(({ arrived }) => arrived());
    if (tile.arrived()) this.preview.show(arrivedOf(stored), stored.indexOf(tile));
  }

  protected async remove(tile: Upload<string>): Promise<void> {
    const all = this.all();
    const address = tile.arrived();
    if (address) {
      const question = this.question();
      const message = typeof question === 'string' ? question : question(address);
      if (!(await this.util.ask({ header: message ? '提示' : '确认删除?', message, cancel: '取消' }))) return;
    }
    all.update((held) => held.filter((one) => one !== tile));
    // Others may still have what this picker was given.
    if (all === this.own) tile.stop();
  }

  private async send(tile: Upload<string>, all = this.all()): Promise<void> {
    if (!(await tile.send()) && !this.gone && all().includes(tile)) this.util.presentToast('上传失败！');
  }
}

function kindOf({ file, arrived }: Upload<string>) {
  return getMediaType(file?.name ?? arrived());
}
