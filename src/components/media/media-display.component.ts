import { ChangeDetectionStrategy, Component, booleanAttribute, computed, inject, input } from '@angular/core';
import { VIDEO, getMediaType } from '../../core/device/media-kinds';
import { strUrlToList } from '../../core/texts/texts';
import { PreviewService } from './preview.service';
import { ThumbnailComponent } from './thumbnail.component';

/**
 * The pictures and videos of a record: `<app-media-display [urls]="record().images" />`. A tap shows them full-screen.
 * `single`, for list rows, shows only the first one and ignores taps.
 */
@Component({
  selector: 'app-media-display',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ThumbnailComponent],
  template: `
    @if (single()) {
      <app-thumbnail [url]="media()[0]" [playIcon]="false" />
    } @else {
      <div class="tiles">
        @for (url of media(); track $index) {
          <button class="tile" [attr.aria-label]="label(url, $index)" (click)="preview.show(media(), $index)">
            <app-thumbnail [url]="url" />
          </button>
        }
      </div>
    }
  `,
  styleUrl: './tiles.css',
})
export class MediaDisplayComponent {
  /** URLs as a list or joined by ",". Documents are not shown. */
  readonly urls = input<string | readonly string[] | null>();
  readonly single = input(false, { transform: booleanAttribute });
  /** Whether to treat every URL as a picture or video, even without a known suffix. */
  readonly assumeMedia = input(false, { transform: booleanAttribute });

  protected readonly preview = inject(PreviewService);
  protected readonly media = computed(() => {
    const urls = this.urls();
    const all = typeof urls === 'string' ? strUrlToList(urls) : (urls ?? []);
    return all.filter((url) => this.assumeMedia() || getMediaType(url));
  });

  protected label(url: string, index: number): string {
    return `${getMediaType(url) === VIDEO ? '视频' : '图片'}${index + 1}`;
  }
}
