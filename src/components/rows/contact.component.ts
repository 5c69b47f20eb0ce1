/*
 * Shows a person in one pressable row: avatar, name, projected content and, given a phone number,
 * a call icon. The component sits on the page's own button element, so a click reaches the page
 * directly and nothing is dialled here.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { call } from 'ionicons/icons';
import { Avatar } from './avatar.component';

// The template asks for this icon by its name, so it must be registered before a row is drawn.
addIcons({ call });

/**
 * A list row for a person whom the user can call. Content follows the name. The page makes the call:
 * `<button contact [name]="…" [phone]="…" (click)="calls.phoneCall(…)">`.
 */
@Component({
  selector: 'button[contact]',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, IonIcon],
  template: `
    <app-avatar [name]="avatarText() ?? (name()?.trim() || '其他')" />
    <span class="grow">
      <strong>{{ name()?.trim() || '未填写' }}</strong>
      <ng-content />
    </span>
    @if (phone()) {
      <ion-icon name="call" aria-label="拨打电话" />
    }
  `,
  styles: `
    :host {
      container-type: inline-size;
    }
    /* Enlarged text needs the space of the avatar. */
    @container (max-width: 19ch) {
      app-avatar {
        display: none;
      }
    }
    strong {
      margin-inline-end: 8px;
    }
    ion-icon {
      flex: none;
      padding: 10px;
      border-radius: 50%;
      background: var(--blue);
      color: #fff;
      font-size: 1.375em;
    }
  `,
  host: { class: 'row' },
})
export class Contact {
  /**
   * Trimmed before use, so a name of blanks counts as missing: the row reads 未填写 and the avatar
   * 其他.
   */
  readonly name = input<string>();
  /**
   * Just decides whether the call icon appears.
   */
  readonly phone = input<string>();
  /**
   * Replaces the name in the avatar, which shows its last two characters. An empty string also
   * replaces it, and the avatar then falls back to its person icon.
   */
  readonly avatarText = input<string>();
}
