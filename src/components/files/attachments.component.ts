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
import { getMediaType } from '../../core/media-kinds';
import { UtilService } from '../../core/util.service';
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
    @if (readOnly()) {
      <app-media-display [urls]="urls()" />
    } @else {
      <app-media-picker [max]="max() - documents().length" [allowVideo]="allowVideo()" [(media)]="urls" />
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
  /** Documents count, too. */
  readonly max = input(6);
  readonly allowVideo = input(true);
  /** The address of a document that was tapped. */
  readonly open = output<string>();

  private readonly util = inject(UtilService);
  protected readonly documents = computed(() => this.urls().filter((url) => !getMediaType(url)));

  protected async remove(url: string): Promise<void> {
    const sure = await this.util.ask({ header: '确认删除?', cancel: '取消' });
    if (sure) this.urls.update((urls) => urls.filter((one) => one !== url));
  }
}
