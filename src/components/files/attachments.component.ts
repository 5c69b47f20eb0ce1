import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  inject,
  input,
  model,
  output,
} from '@angular/core';
import { getFileType, getMediaType } from '../../core/device/media-kinds';
import { UtilService } from '../../core/dialogs/util.service';
import { MediaDisplayComponent } from '../media/media-display.component';
import { MediaPickerComponent } from '../media/media-picker.component';
import { FileRowsComponent } from './file-rows.component';

/**
 * The attachments of a record: `<app-attachments [(urls)]="files" (open)="preview($event)" />`. Documents can be opened
 * and deleted, but not added.
 */
@Component({
  selector: 'app-attachments',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FileRowsComponent, MediaDisplayComponent, MediaPickerComponent],
  template: `
    @if (label() && (shown().length || !readOnly())) {
      <span class="soft">{{ label() }}:</span>
    }
    @if (readOnly()) {
      <app-media-display [urls]="shown()" />
    } @else {
      <app-media-picker
        [max]="max() - documents().length"
        [allowVideo]="allowVideo()"
        [question]="question()"
        [(media)]="urls"
      />
    }
    @if (label() && documents().length) {
      <span class="soft">其他附件:</span>
    }
    <app-file-rows
      [urls]="documents()"
      [allowDelete]="!readOnly()"
      (open)="open.emit($event)"
      (delete)="remove(documents()[$event]!)"
    />
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--gap);
    }
  `,
})
export class Attachments {
  readonly urls = model.required<readonly string[]>();
  readonly readOnly = input(false, { transform: booleanAttribute });
  /** Heading above the pictures. If set, the documents have a heading, too. */
  readonly label = input('');
  /** Maximum number of attachments, including documents. */
  readonly max = input(6);
  readonly allowVideo = input(true);
  /** Returns the question to ask before an attachment is deleted. */
  readonly question = input<(url: string) => string>(() => '');
  /** Emits the URL of a tapped document. */
  readonly open = output<string>();

  private readonly util = inject(UtilService);
  /** The pictures and videos. With `readOnly`, AVI files count as documents, because phones can't play them. */
  protected readonly shown = computed(() =>
    this.urls().filter((url) => getMediaType(url) && !(this.readOnly() && getFileType(url) === 'avi')),
  );
  protected readonly documents = computed(() => this.urls().filter((url) => !this.shown().includes(url)));

  protected async remove(url: string): Promise<void> {
    const message = this.question()(url);
    const sure = await this.util.ask({ header: message ? '提示' : '确认删除?', message, cancel: '取消' });
    if (sure) this.urls.update((urls) => urls.filter((one) => one !== url));
  }
}
