import { ChangeDetectionStrategy, Component, computed, input, linkedSignal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { person, school } from 'ionicons/icons';
import { TEXT_SCALE } from '../../core/device/text-size';

addIcons({ person, school });

/**
 * The picture of a person, a school or a thing, or else the last two characters of `name`, or else an icon. The size
 * follows `font-size`.
 */
@Component({
  selector: 'app-avatar',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon],
  template: `
    @if (picture()) {
      <img alt="" decoding="async" [src]="picture()" (error)="picture.set('')" />
    } @else if (letters()) {
      <span aria-hidden="true" [style.font-size.em]="size">{{ letters() }}</span>
    } @else {
      <ion-icon [name]="icon()" aria-hidden="true" />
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
    :host(.square) {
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
    span {
      font-weight: 600;
    }
  `,
  host: { '[class.square]': 'icon() !== "person"' },
})
export class Avatar {
  readonly src = input<string>();
  /** Name of the icon. Icons other than "person" and "school" must be registered with `addIcons`. */
  readonly icon = input<string>('person');
  readonly name = input<string>();
  protected readonly letters = computed(() => this.name()?.trim().slice(-2));
  protected readonly picture = linkedSignal(() => this.src() ?? '');
  /** Font size of the letters: two characters fit into the circle, even with enlarged text. */
  protected readonly size = Math.min(0.85, 1 / TEXT_SCALE);
}
