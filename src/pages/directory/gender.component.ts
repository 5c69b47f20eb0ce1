/*
 * Turns a gender code into a coloured icon with a spoken label, and takes up no space when the
 * code is absent or unknown.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { female, male } from 'ionicons/icons';

addIcons({ female, male });

/**
 * The undefined in the value type makes callers handle a failed lookup. Then no icon is rendered
 * and the :empty rule hides the host.
 */
const SIGNS: Record<string, { icon: string; name: string } | undefined> = {
  MALE: { icon: 'male', name: '男' },
  FEMALE: { icon: 'female', name: '女' },
};

@Component({
  selector: 'app-gender',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    @if (signs[of() ?? '']; as sign) {
      <ion-icon
        [name]="sign.icon"
        role="img"
        [attr.aria-label]="sign.name"
        [style.color]="sign.icon === 'male' ? 'var(--blue)' : 'var(--red)'"
      />
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      font-size: 22px;
    }
    :host(:empty) {
      display: none;
    }
  `,
})
export class Gender {
  readonly of = input<string>();
  protected readonly signs = SIGNS;
}
