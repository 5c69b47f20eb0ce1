import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { ClipboardService } from '../../core/dialogs/clipboard.service';
import type { Draft } from './draft';
import type { Field, RecordData } from './field';

/**
 * The unsent texts of forms that have disappeared, for copying. A form disappears when another user completes its step
 * of the record.
 */
@Component({
  selector: 'app-unsent-texts',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (one of texts(); track one.label) {
      <div class="card padded">
        <div class="head">
          <span class="grow soft">您写的{{ one.label }}（未提交）:</span>
          <button class="link" [attr.aria-label]="'复制' + one.label" (click)="clipboard.copyToClipboard(one.text)">
            复制
          </button>
        </div>
        <p>{{ one.text }}</p>
      </div>
    }
  `,
  styles: `
    .head {
      display: flex;
      align-items: center;
      margin-top: -10px;
    }
    p {
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
  `,
})
export class UnsentTexts {
  readonly draft = input.required<Draft>();
  /** The fields whose form isn't on the page. */
  readonly fields = input.required<readonly Field[]>();
  /** The stored records. Texts in these records are left out. */
  readonly records = input.required<readonly RecordData[]>();
  protected readonly clipboard = inject(ClipboardService);

  protected readonly texts = computed(() =>
    this.fields().flatMap((field) => {
      const text = field.control === 'text' && this.draft().of(field)()?.trim();
      const isStored = this.records().some((record) => field.textOf(record)?.trim() === text);
      return text && !isStored ? { label: field.label, text } : [];
    }),
  );
}
