import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { PageHeader } from '../../components/page-header.component';

/** One visit, as the visitor, the host or the inviter sees it. */
@Component({
  selector: 'app-visit-order-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [PageHeader],
  template: `<ion-header heading="来访预约" />`,
})
export class VisitOrderPage {
  readonly by = input.required<'visitor' | 'host' | 'inviter'>();
  readonly id = input.required<string>();
}
