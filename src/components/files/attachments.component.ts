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
 * All that is attached to a record, as one list of addresses: pictures and clips as such, documents as rows. A phone
 * adds none of these, but it keeps them: `<app-attachments [(urls)]="files" (open)="preview($event)" />`.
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
  /** What the pictures are called. With it, the documents have a name as well. */
  readonly label = input('');
  /** Documents count, too. */
  readonly max = input(6);
  readonly allowVideo = input(true);
  /** What is asked before an attachment goes. */
  readonly question = input<(url: string) => string>(() => '');
  /** The address of a document that was tapped. */
  readonly open = output<string>();

  private readonly util = inject(UtilService);
  /** Hardly a phone plays an avi, but some app on it may. */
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
