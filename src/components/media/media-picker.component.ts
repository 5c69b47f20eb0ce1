import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  booleanAttribute,
  computed,
  inject,
  input,
  linkedSignal,
  model,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, close, refresh } from 'ionicons/icons';
import { CaptureService } from '../../core/capture.service';
import { PICTURE, VIDEO, getMediaType } from '../../core/media-kinds';
import { Page, beforeSending } from '../../core/page';
import { PHOTO } from '../../core/device/camera';
import { shrinkPicture } from '../../core/pictures';
import { UploadService } from '../../core/upload.service';
import { UtilService } from '../../core/util.service';
import { PreviewService } from './preview.service';
import { ThumbnailComponent } from './thumbnail.component';

addIcons({ add, close, refresh });

interface Tile {
  /** Once it is stored. */
  address?: string;
  /** What the tile shows: a file of this phone even after it was stored. */
  url: string;
  clip: boolean;
  /** While it is on its way. */
  file?: File;
  /** Of the file, in percent. */
  sent: number;
  failed: boolean;
}

/**
 * Collects the photos and clips of a form: `<app-media-picker [(media)]="photos" />`, with
 * `photos = signal<string[]>([])`. The value holds the addresses of what is stored; a server takes them as
 * `photos().join(',')`, and `strUrlToList` reads them back. Files upload at once, each on its tile. Whatever the page
 * sends through an `action` waits for them. Let it stay in the page (`hidden`, not `@if`) while it may be uploading.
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
  readonly max = input(6);
  readonly allowAdd = input(true, { transform: booleanAttribute });
  readonly allowDelete = input(true, { transform: booleanAttribute });
  /** Without it the form takes pictures alone. */
  readonly allowVideo = input(true, { transform: booleanAttribute });
  /** What is asked before an attachment goes. */
  readonly question = input<string | ((url: string) => string)>('');

  /** Documents among the addresses stay in the value, and out of sight. */
  private readonly all = linkedSignal<readonly string[], Tile[]>({
    source: this.media,
    computation: (urls, previous) => {
      const held = previous?.value ?? [];
      if (urls.join() === addresses(held).join()) return held;
      return [...urls.map(stored), ...held.filter(({ file }) => file)];
    },
  });
  protected readonly tiles = computed(() => this.all().filter(({ file, address }) => file || getMediaType(address)));
  protected readonly room = computed(() => this.max() - this.tiles().length);

  private readonly capture = inject(CaptureService);
  private readonly uploads = inject(UploadService);
  private readonly preview = inject(PreviewService);
  private readonly util = inject(UtilService);
  private readonly page = inject(Page, { optional: true });
  /** What is on its way; each waits to be let go, when it has ended or nobody wants it any more. */
  private readonly running = new Map<File, PromiseWithResolvers<void>>();
  private gone = false;

  constructor() {
    beforeSending(() => this.finish());
    inject(DestroyRef).onDestroy(() => {
      this.gone = true;
      if (this.running.size && this.page?.shown()) this.util.presentToast('附件未上传完成，请重新添加');
      [...this.running.keys()].forEach((file) => this.letGo(file));
      this.all().forEach(({ url }) => URL.revokeObjectURL(url));
    });
  }

  protected async addPicture(): Promise<void> {
    const take = await this.util.choose('', [
      { text: '拍照', value: async () => [await this.capture.takePhoto()] },
      ...(this.allowVideo() ? [{ text: '视频', value: async () => [await this.capture.captureVideo()] }] : []),
      { text: '从相册选取', value: () => this.capture.pickPhotos(this.room(), this.allowVideo() ? 101 : 100) },
    ]);
    const taken = ((await take?.()) ?? []).filter((file) => file !== undefined);
    // Pictures of unusual kinds become usual ones.
    const files = await Promise.all(taken.map((file) => (getMediaType(file.name) ? file : shrinkPicture(file, PHOTO))));
    const fitting = files.filter(({ name }) =>
      this.allowVideo() ? getMediaType(name) : getMediaType(name) === PICTURE,
    );
    if (fitting.length < files.length) this.util.presentToast('不支持该文件格式');
    const tiles = fitting.map((file) => ({
      url: URL.createObjectURL(file),
      clip: getMediaType(file.name) === VIDEO,
      file,
      sent: 0,
      failed: false,
    }));
    this.all.update((all) => [...all, ...tiles]);
    fitting.forEach((file) => this.send(file));
  }

  protected name({ clip }: Tile, index: number): string {
    return `${clip ? '视频' : '图片'}${index + 1}`;
  }

  protected tap(tile: Tile): void {
    if (tile.failed) this.send(tile.file);
    const stored = this.tiles().filter(({ address }) => address);
    if (tile.address) this.preview.show(addresses(stored), stored.indexOf(tile));
  }

  protected async remove(tile: Tile): Promise<void> {
    const { address } = tile;
    if (address) {
      const question = this.question();
      const message = typeof question === 'string' ? question : question(address);
      if (!(await this.util.ask({ header: message ? '提示' : '确认删除?', message, cancel: '取消' }))) return;
    }
    // While a file is on its way its tile changes all the time.
    this.all.update((all) => all.filter((one) => (tile.file ? one.url !== tile.url : one !== tile)));
    if (tile.file) this.letGo(tile.file);
    this.publish();
  }

  private send(file?: File): void {
    if (!file) return;
    const change = (change: Partial<Tile>) =>
      this.all.update((all) => all.map((tile) => (tile.file === file ? { ...tile, ...change } : tile)));
    change({ failed: false, sent: 0 });
    this.running.set(file, Promise.withResolvers());
    this.uploads
      .store(file, (share) => change({ sent: Math.floor(share * 99) }))
      .then(
        (address) => {
          change({ address, file: undefined });
          this.publish();
        },
        (error) => {
          console.debug('upload:', error);
          change({ failed: true });
          if (this.running.has(file)) this.util.presentToast('上传失败！');
        },
      )
      .finally(() => this.letGo(file));
  }

  private publish(): void {
    if (!this.gone) this.media.set(addresses(this.all()));
  }

  private letGo(file: File): void {
    this.running.get(file)?.resolve();
    this.running.delete(file);
  }

  /** Waits for what is on its way; false when something didn't arrive. */
  private async finish(): Promise<boolean> {
    if (this.running.size) {
      const uncover = this.util.presentLoading('上传中');
      while (this.running.size) await Promise.all([...this.running.values()].map(({ promise }) => promise));
      uncover();
    }
    if (!this.all().some(({ failed }) => failed)) return true;
    this.util.presentToast('有附件未上传成功，请重试或删除');
    return false;
  }
}

function stored(address: string): Tile {
  return { address, url: address, clip: getMediaType(address) === VIDEO, sent: 100, failed: false };
}

function addresses(tiles: readonly Tile[]): string[] {
  return tiles.flatMap(({ address }) => address ?? []);
}
