/*
 * Renders a monthly report as one card per duty. Duties and records are paired by index, so both
 * lists must keep the same order, and an empty or missing record shows 无. The report's id does not
 * affect what is displayed; it is only handed on when the user taps the edit button.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { createOutline } from 'ionicons/icons';
import { PageHeader } from '../../components/page/page-header.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { DUTIES, SAMPLE } from './duties';

// Registers the icon under the name `create-outline`, by which the template refers to it.
addIcons({ createOutline });

/** Shows the same sample for every report. */
@Component({
  selector: 'app-police-report-detail-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, IonContent, IonIcon, PageHeader],
  template: `
    <ion-header heading="月报详情">
      <button class="icon" aria-label="编辑" (click)="edit()">
        <ion-icon name="create-outline" aria-hidden="true" />
      </button>
    </ion-header>
    <ion-content>
      <section class="card padded">
        <p><span class="soft">月报日期：</span>{{ month | date: 'yyyy.MM' : 'UTC' }}</p>
        <p class="soft">填报人：</p>
      </section>
      @for (duty of duties; track duty; let index = $index) {
        <section class="card padded" tabindex="0">
          <h3>{{ duty.title }}</h3>
          <p class="soft small">{{ duty.requirement }}</p>
          @if (records[index]; as record) {
            <p class="soft record">工作情况记录：</p>
            <p>{{ record }}</p>
          } @else {
            <p class="record">无</p>
          }
        </section>
      }
    </ion-content>
  `,
  styles: `
    .record {
      margin-top: var(--gap);
    }
  `,
})
export class ReportDetailPage {
  readonly id = input('');
  private readonly nav = inject(NavService);

  protected readonly duties = DUTIES;
  protected readonly month = SAMPLE.month;
  /**
   * `with` returns a copy, so the sample shared with the form stays intact. The emptied first
   * record makes the first duty show 无.
   */
  protected readonly records = SAMPLE.records.with(0, '');

  constructor() {
    preloadPages(() => ['PoliceWorkingEditPage']);
  }

  protected edit(): void {
    // Passes only the id, because the preset of this page name sets `existing`.
    void this.nav.push('PoliceWorkingEditPage', { id: this.id() });
  }
}
