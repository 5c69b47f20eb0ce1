/*
 * Offers the quick and the manual report button, each only to users with the matching right, and
 * leaves the click to `reporting`.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { defineCustomElement } from '@ionic/core/components/ion-footer.js';
import type { reporting } from './reporting';

// Registers the `ion-footer` element when this module loads, since the component uses that element
// as its host without importing Ionic's Angular wrapper.
defineCustomElement();

/** The footer of a record list, with the buttons for new reports. */
@Component({
  selector: 'ion-footer[reporting]',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (reporting().rights().has('quick')) {
      <button class="second" (click)="reporting().report(true)">快捷上报</button>
    }
    @if (reporting().rights().has('create')) {
      <button class="main" (click)="reporting().report(false)">手动上报</button>
    }
  `,
  host: { class: 'actions' },
})
export class ReportButtons {
  readonly reporting = input.required<ReturnType<typeof reporting>>();
}
