/*
 * Shows the result of a safety work query: the period, then a row for each queried item with its
 * count. Both inputs come from the page that opens this one, and the component sends no request
 * itself. A row joins the two inputs through the item's `id`, which is the key in the counts.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../components/page/page-header.component';
import type { SafetyWorkCounts, SafetyWorkQuery } from './safety-work.service';

/** The number of records for each kind of safety work in a period. */
@Component({
  selector: 'app-safety-work-detail-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, IonContent, PageHeader],
  template: `
    <ion-header heading="安全工作基本情况" />
    <ion-content>
      <section class="card">
        <h2 class="block">查询时间</h2>
        <div class="row">
          <span class="name">开始时间</span><span class="value">{{ form().startDate | date: 'yyyy/MM/dd' }}</span>
        </div>
        <div class="row">
          <span class="name">结束时间</span><span class="value">{{ form().endDate | date: 'yyyy/MM/dd' }}</span>
        </div>
      </section>
      <section class="card">
        <h2 class="block">查询的安全项</h2>
        @for (item of form().list; track item.id) {
          <div class="row">
            <span class="grow">{{ item.name }}</span> <strong>{{ data()[item.id] ?? '-' }}</strong>
          </div>
        }
      </section>
    </ion-content>
  `,
  styles: `
    strong {
      font-size: var(--large);
    }
  `,
})
export class SafetyWorkDetailPage {
  /**
   * With the default, the date pipe shows nothing for the empty texts and there are no item rows.
   */
  readonly form = input<SafetyWorkQuery>({ startDate: '', endDate: '', list: [] });
  /**
   * With { patrol: 3 }, the row of `patrol` shows 3 and the row of `drill` shows "-". A count of 0
   * stays 0, because `??` replaces just null and undefined.
   */
  readonly data = input<SafetyWorkCounts>({});
}
