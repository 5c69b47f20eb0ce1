import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { MembersService } from '../core/school/members.service';
import { Avatar } from './avatar.component';

/** Who said or did something, once `MembersService` has loaded the profile; what stands inside follows on the right. */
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
  /** As the school has it. */
  readonly name = input.required<string>();
  protected readonly members = inject(MembersService);
}
