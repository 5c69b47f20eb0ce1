/*
 * Shows a picture or, in its place, an icon. The template reads a local copy of the address, which
 * its error handler can overwrite without touching the input.
 */
import { ChangeDetectionStrategy, Component, input, linkedSignal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { person, school } from 'ionicons/icons';

addIcons({ person, school });

/**
 * A person's or a school's picture; a figure for whoever has none, or one that can't be loaded. `font-size` makes it
 * larger.
 */
@Component({
  selector: 'app-avatar',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    @if (picture()) {
      <img alt="" [src]="picture()" (error)="picture.set('')" />
    } @else {
      <ion-icon [name]="of()" aria-hidden="true" />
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
    :host(.school) {
      border-radius: 10px;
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
  host: { '[class.school]': 'of() === "school"' },
})
export class Avatar {
  readonly src = input<string>();
  /**
   * Also serves as the icon's name in the template, so each value needs an icon registered under
   * that name above.
   */
  readonly of = input<'person' | 'school'>('person');
  /**
   * Writable, unlike a `computed`, for the sake of the error handler. A new `src` replaces what
   * the handler has set, so the next picture is tried afresh, while an unchanged address isn't.
   */
  protected readonly picture = linkedSignal(() => this.src() ?? '');
}
