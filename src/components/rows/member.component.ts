import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { MembersService } from '../../core/school/members.service';
import { Avatar } from './avatar.component';

/** The picture and name of a member. Content is shown on the right. The page must call `MembersService.load`. */
@Component({
  selector: 'app-member',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar],
  template: `
    <app-avatar [src]="members.pictureOf(id())" />
    <span class="grow cut">{{ members.nameOf(id(), name()) }}</span>
    <ng-content />
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 8px;
    }
  `,
  host: { class: 'soft small' },
})
export class Member {
  readonly id = input('');
  /** Shown if the member's profile has no name or isn't loaded. */
  readonly name = input.required<string>();
  protected readonly members = inject(MembersService);
}
