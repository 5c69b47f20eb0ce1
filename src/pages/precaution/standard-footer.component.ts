/*
 * Fills an `ion-footer` with one wide button that says which standard is unmet. A tap only emits
 * `opened`, so the parent decides what to open. Footers without the `unmet` attribute are not
 * affected.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { defineCustomElement } from '@ionic/core/components/ion-footer.js';
import { addIcons } from 'ionicons';
import { alertCircle } from 'ionicons/icons';

// The host itself is the `ion-footer` element, so it is registered here and not through `imports`.
defineCustomElement();
addIcons({ alertCircle });

/**
 * Warns that the school doesn't meet a standard, and links to that standard: `<ion-footer unmet="人防" (opened)="…" />`.
 */
@Component({
  selector: 'ion-footer[unmet]',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    <button (click)="opened.emit()">
      <ion-icon name="alert-circle" aria-hidden="true" />
      <span>{{ unmet() }}配备不达标，点击<strong>查看标准</strong></span>
    </button>
  `,
  styles: `
    button {
      display: flex;
      align-items: center;
      justify-content: center;
      gap: 8px;
      width: 100%;
      background: var(--red-soft);
      color: var(--red);
    }
    ion-icon {
      font-size: 24px;
    }
    strong {
      white-space: nowrap;
      color: var(--blue);
    }
  `,
  host: { class: 'actions' },
})
export class StandardFooter {
  /**
   * Starts the warning. The values are the same as the `name` of a `Standard`.
   */
  readonly unmet = input.required<'人防' | '物防'>();
  readonly opened = output();
}
