/*
 * Turns a text of joined URLs into a card of file rows and hands the URL of a tapped row to the
 * download service. If the list is empty, the whole card is left out, including its heading.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { DownloadService } from '../../core/files/download.service';
import { strUrlToList } from '../../core/texts/texts';
import { FileRowsComponent } from './file-rows.component';

/** A card for downloading the files of a published text. */
@Component({
  selector: 'app-downloads',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FileRowsComponent],
  template: `
    @if (urls().length) {
      <section class="card padded">
        <h2>下载链接：</h2>
        <app-file-rows [urls]="urls()" (open)="downloads.offerFile($event)" />
      </section>
    }
  `,
  styles: `
    h2 {
      font-size: var(--normal);
      font-weight: 600;
    }
  `,
})
export class Downloads {
  /** URLs joined by ",". */
  readonly urls = input.required({ transform: strUrlToList });
  /**
   * Not private, because the template calls `offerFile` on it.
   */
  protected readonly downloads = inject(DownloadService);
}
