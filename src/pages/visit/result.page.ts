import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { PageHeader } from '../../components/page-header.component';
import { Page } from '../../core/page';
import type { VisitOrder } from './visit.service';

/** What has become of a booking. It gives true to its form when the user goes on with another one. */
@Component({
  selector: 'app-visit-result-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [PageHeader],
  template: `<ion-header heading="我的预约" />`,
})
export class VisitResultPage {
  readonly page = inject<Page<true>>(Page);
  readonly accData = input.required<VisitOrder>();
}
