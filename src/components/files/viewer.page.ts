/*
 * Derives what to show from the URL in `data`: the URL gives the kind of file and the address of a
 * preview, and these two decide whether the file can be shown here. Since they are computed
 * signals, a new `data` updates them all.
 */
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  computed,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { IonContent } from '@ionic/angular/ion-content';
import { fileKind } from '../../core/device/media-kinds';
import { SettingService } from '../../core/setting.service';
import { pauseWhenLeft } from '../media/pause-when-left';
import { PreviewService } from '../media/preview.service';
import { ThumbnailComponent } from '../media/thumbnail.component';
import { VgVideoComponent } from '../media/vg-video.component';
import { PageHeader } from '../page/page-header.component';

/** A file attached to a notice. */
export interface ViewerFile {
  /**
   * Without an id, `FileDownloadPage` doesn't download the file and only offers its link.
   */
  id?: string;
  /** Including the suffix. */
  fileName: string;
  fileUrl?: string;
  /** Formatted, such as "2.00KB". */
  fileSize?: string;
}

/** Shows a file. A server converts documents to web pages. */
@Component({
  selector: 'app-viewer-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeader, ThumbnailComponent, VgVideoComponent],
  templateUrl: './viewer.page.html',
  styleUrl: './viewer.page.css',
})
export class ViewerPage {
  readonly data = input.required<ViewerFile>();

  private readonly setting = inject(SettingService);
  protected readonly url = computed(() => this.data().fileUrl ?? '');
  protected readonly kind = computed(() => fileKind(this.url()));
  private readonly previewUrl = computed(() => this.setting.previewOf(this.url()));
  /**
   * Clips, sounds and pictures need no preview address, but other kinds do. Without a URL, the
   * result is an empty string, which counts as false.
   */
  protected readonly canOpen = computed(
    () => this.url() && (this.previewUrl() || ['clip', 'sound', 'picture'].includes(this.kind())),
  );
  protected readonly loaded = signal(false);
  protected readonly pictureFailed = signal(false);
  /**
   * Angular rejects a plain string as the address of a frame. `sanitizer` is declared further
   * down, which works because the function first runs when the signal is read.
   */
  protected readonly document = computed(() => this.sanitizer.bypassSecurityTrustResourceUrl(this.previewUrl()));
  protected readonly preview = inject(PreviewService);
  private readonly sanitizer = inject(DomSanitizer);
  private readonly audio = viewChild<ElementRef<HTMLAudioElement>>('audio');

  constructor() {
    // Passed as a function, because the audio element doesn't exist yet in the constructor.
    pauseWhenLeft(() => this.audio()?.nativeElement);
  }
}
