/*
 * Shows a button with only an icon and emits `scan` on a tap, leaving the scan itself to the
 * parent. The icon is hidden from screen readers, so the required `label` is the button's
 * accessible name.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { scanOutline } from 'ionicons/icons';

addIcons({ scanOutline });

/** A scan button for a page header: `<app-scan-button label="扫码上报" (scan)="scan()" />`. */
@Component({
  selector: 'app-scan-button',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    <button class="icon" [attr.aria-label]="label()" (click)="scan.emit()">
      <ion-icon name="scan-outline" aria-hidden="true" />
    </button>
  `,
})
export class ScanButton {
  readonly label = input.required<string>();
  readonly scan = output();
}
