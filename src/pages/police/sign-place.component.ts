/*
 * Renders one police sign-in as a row: the place, the projected time below it, and a tag that is
 * green once `signoutStatus` is truthy and orange before that.
 */
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import type { PoliceSign } from './police.service';

/** The time is passed as content. */
@Component({
  selector: 'app-sign-place',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <span class="grow">
      <strong>{{ sign().signPositionName || '未知' }}</strong>
      <span class="time soft"><ng-content /></span>
    </span>
    @if (sign().signoutStatus) {
      <span class="tag green">已签离</span>
    } @else {
      <span class="tag orange">巡查中</span>
    }
  `,
  styles: `
    :host {
      display: flex;
      gap: var(--gap);
      align-items: center;
    }
    strong {
      font-size: var(--large);
      overflow-wrap: anywhere;
    }
    .time {
      display: block;
    }
  `,
})
export class SignPlace {
  /**
   * An empty or missing `signPositionName` is shown as 未知, so the row keeps its heading.
   */
  readonly sign = input.required<PoliceSign>();
}
