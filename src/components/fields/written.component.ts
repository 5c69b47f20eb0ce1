import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { ClipboardService } from '../../core/dialogs/clipboard.service';
import type { Draft } from './draft';
import type { Field, Told } from './field';

/** What the user has written into a form that is gone, since others were quicker: it can be read and copied. */
@Component({
  selector: 'app-written',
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
export class Written {
  readonly draft = input.required<Draft>();
  /** Those of the forms that are gone. */
  readonly fields = input.required<readonly Field[]>();
  /** What these tell isn't lost. */
  readonly records = input.required<readonly Told[]>();
  protected readonly clipboard = inject(ClipboardService);

  protected readonly texts = computed(() =>
    this.fields().flatMap((field) => {
      const text = field.control === 'text' && this.draft().of(field)()?.trim();
      const isTold = this.records().some((record) => field.tell(record) === text);
      return text && !isTold ? { label: field.label, text } : [];
    }),
  );
}
