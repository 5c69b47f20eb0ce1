/*
 * Shows one row with an icon and a name for each URL, and reports taps to the parent without
 * opening or deleting anything itself. Name and icon are derived from the URL alone. A row
 * disappears only when the parent passes a new list, so the parent has to handle `delete` by
 * changing `urls`.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, computed, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  archiveOutline,
  close,
  documentOutline,
  documentTextOutline,
  easelOutline,
  gridOutline,
  imageOutline,
  musicalNotesOutline,
  videocamOutline,
} from 'ionicons/icons';
import { fileKind, type FileKind } from '../../core/device/media-kinds';
import { fileNameOf } from '../../core/texts/texts';

/**
 * The type demands an entry for every `FileKind`, so a new kind without an icon doesn't compile.
 */
const ICONS: Record<FileKind, string> = {
  picture: imageOutline,
  clip: videocamOutline,
  sound: musicalNotesOutline,
  document: documentTextOutline,
  sheet: gridOutline,
  slides: easelOutline,
  pdf: documentTextOutline,
  text: documentTextOutline,
  archive: archiveOutline,
  other: documentOutline,
};

// The template refers to this icon by name, which requires registration. The icons in `ICONS` are
// passed as data and don't need it.
addIcons({ close });

/** A list of file names: `<app-file-rows [urls]="documents()" (open)="download($event)" />`. */
@Component({
  selector: 'app-file-rows',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    @for (file of files(); track $index) {
      <div>
        <button class="file" (click)="open.emit(file.url)">
          <ion-icon [icon]="file.icon" aria-hidden="true" /><span>{{ file.name }}</span>
        </button>
        @if (allowDelete()) {
          <button class="icon" [attr.aria-label]="'删除' + file.name" (click)="delete.emit($index)">
            <ion-icon name="close" aria-hidden="true" />
          </button>
        }
      </div>
    }
  `,
  styles: `
    div {
      display: flex;
    }
    div + div {
      border-top: 1px solid var(--line);
    }
    .file {
      display: flex;
      flex: 1;
      align-items: center;
      gap: var(--gap);
      min-width: 0;
      padding: 8px 0;
      border-radius: 0;
      text-align: start;
      overflow-wrap: anywhere;
    }
    .file ion-icon {
      flex: none;
      color: var(--blue);
      font-size: 24px;
    }
    span {
      min-width: 0;
    }
    .icon {
      flex: none;
      color: var(--text-soft);
    }
  `,
})
export class FileRowsComponent {
  readonly urls = input<readonly string[]>([]);
  /**
   * The transform lets the bare attribute `allowDelete` count as true.
   */
  readonly allowDelete = input(false, { transform: booleanAttribute });
  /**
   * Emits the URL of the tapped file, not its index.
   */
  readonly open = output<string>();
  /** Emits the index of the file. */
  readonly delete = output<number>();

  /**
   * Must keep the order and length of `urls`, because the template emits the row's `$index` as the
   * position in the parent's list. Filtering or sorting here would make `delete` point to another
   * file.
   */
  protected readonly files = computed(() =>
    this.urls().map((url) => ({ url, name: fileNameOf(url), icon: ICONS[fileKind(url)] })),
  );
}
