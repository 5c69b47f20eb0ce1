/*
 * Shows a guard as a callable contact, with tags worked out from `age` and `state`.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { PeopleCall } from './people-call.component';
import type { Guard } from './precaution.service';

/**
 * The last age without a tag: 55 gets none, 56 does.
 */
const RETIRES_AT = 55;

@Component({
  selector: 'app-people-guard',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [PeopleCall],
  template: `
    @let one = guard();
    <app-people-call [name]="one.name" [phone]="one.phone" [avatarText]="one.name || '其他'" [toast]="toast()">
      @if (isOld(one)) {
        <span class="tag orange">超龄</span>
      }
      @if (isRisky(one)) {
        <span class="tag red">高危</span>
      }
    </app-people-call>
  `,
  styles: `
    .tag {
      display: inline-block;
    }
    .tag + .tag {
      margin-inline-start: 4px;
    }
  `,
})
export class PeopleGuard {
  readonly guard = input.required<Guard>();
  readonly toast = input('');

  /**
   * A missing age becomes NaN, and the comparison is false.
   */
  protected readonly isOld = ({ age }: Guard) => Number(age) > RETIRES_AT;
  /**
   * The template string makes the number 1 and the text "1" equal. An undefined `state` becomes
   * "undefined" and matches nothing.
   */
  protected readonly isRisky = ({ state }: Guard) => ['1', '3'].includes(`${state}`);
}
