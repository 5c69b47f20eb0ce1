/*
 * Lets `app-attachments` work on a plain list of URLs while the form keeps full attachment
 * records. `files` is the only state: `urls` derives the list that goes down, and `update` turns a
 * changed list back into records.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, model } from '@angular/core';
import { PICTURE, getMediaType } from '../../core/device/media-kinds';
import { DownloadService } from '../../core/files/download.service';
import { Attachments } from '../files/attachments.component';
import type { Attachment } from './field';

/** The attachments of a form. Files that the record already contains keep their ids and names. */
@Component({
  selector: 'app-attachments-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Attachments],
  template: `
    <app-attachments
      [label]="label()"
      [max]="max()"
      [question]="question"
      [urls]="urls()"
      (urlsChange)="update($event)"
      (open)="downloads.offerFile($event)"
    />
  `,
})
export class AttachmentsField {
  readonly files = model.required<readonly Attachment[]>();
  readonly label = input.required<string>();
  readonly max = input.required<number>();
  protected readonly downloads = inject(DownloadService);
  protected readonly urls = computed(() => this.files().map(({ fileUrl }) => fileUrl));

  /**
   * The template passes this method on as a value, so it must work without `this`.
   */
  protected question(this: void, url: string): string {
    const kind = getMediaType(url);
    return `确认删除${kind ? (kind === PICTURE ? '该图片' : '该视频') : '附件'}？`;
  }

  protected update(urls: readonly string[]): void {
    const known = new Map(this.files().map((file) => [file.fileUrl, file]));
    // With only `a` held, the list `[a, b]` keeps the record of `a` and adds `b` with an empty id
    // and name.
    this.files.set(urls.map((fileUrl) => known.get(fileUrl) ?? { id: '', fileName: '', fileUrl }));
  }
}
