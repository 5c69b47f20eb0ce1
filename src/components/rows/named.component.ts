/*
 * Puts an avatar beside a name and a smaller line of projected content. The name goes through
 * `NamedPipe` and isn't handed to the avatar, so a missing or broken picture gives way to the
 * icon, never to letters.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { NamedPipe } from '../../pipes/named.pipe';
import { Avatar } from './avatar.component';

/** The picture and name of a person or a school, for list rows. Content is shown below the name. */
@Component({
  selector: 'app-named',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, NamedPipe],
  template: `
    <app-avatar [icon]="icon()" [src]="picture()" />
    <span class="grow">
      <strong class="cut">{{ name() | named }}</strong>
      <span class="soft small"><ng-content /></span>
    </span>
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      align-items: center;
      gap: var(--gap);
      min-width: 0;
      text-align: start;
    }
    app-avatar {
      font-size: 18px;
    }
    strong,
    .small {
      display: block;
      font-weight: 600;
    }
    .small {
      font-weight: 400;
    }
  `,
})
export class Named {
  /**
   * Also sets the shape of the avatar: round for "person", with rounded corners for "school".
   */
  readonly icon = input<'person' | 'school'>('person');
  /**
   * If it fails to load, `Avatar` drops it until this input changes.
   */
  readonly picture = input<string>();
  readonly name = input<string>();
}
