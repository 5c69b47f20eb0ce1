import { ChangeDetectionStrategy, Component, input, linkedSignal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { person } from 'ionicons/icons';

addIcons({ person });

/** A person's picture; a figure for whoever has none, or one that can't be loaded. `font-size` makes it larger. */
@Component({
  selector: 'app-avatar',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    @if (picture()) {
      <img alt="" [src]="picture()" (error)="picture.set('')" />
    } @else {
      <ion-icon name="person" aria-hidden="true" />
    }
  `,
  styles: `
    :host {
      display: grid;
      flex: none;
      place-items: center;
      width: 2.5em;
      height: 2.5em;
      border-radius: 50%;
      background: var(--blue-soft);
      color: var(--blue);
      overflow: hidden;
    }
    img {
      width: 100%;
      height: 100%;
      object-fit: cover;
    }
    ion-icon {
      font-size: 1.4em;
    }
  `,
})
export class Avatar {
  readonly src = input<string>();
  protected readonly picture = linkedSignal(() => this.src() ?? '');
}
