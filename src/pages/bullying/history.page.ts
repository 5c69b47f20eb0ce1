/*
 * Shows all steps of a report, newest first, with the report itself at the end. The caller hands
 * over the whole report; only its steps are requested here, by its id. If that fails, the message
 * appears as a button that tries again.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Steps } from '../../components/records/steps.component';
import { newestFirst } from '../../core/texts/times';
import { BullyingService } from './bullying.service';
import type { BullyingReport } from './report';
import { reportStepOf, stepOf } from './steps';

@Component({
  selector: 'app-bullying-history-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeader, Steps],
  template: `
    <ion-header heading="历史记录" />
    <ion-content>
      @if (history.message(); as message) {
        <button class="card row opens" (click)="history.reload()">{{ message }}</button>
      }
      <app-steps [steps]="steps()" />
    </ion-content>
  `,
})
export class BullyingHistoryPage {
  readonly data = input.required<BullyingReport>();
  private readonly reports = inject(BullyingService);

  protected readonly history = loaded(
    () => this.data().id,
    (id) => this.reports.steps(id),
  );
  protected readonly steps = computed(() => {
    // While the steps are loading, or if there are none, both lists are empty and only the report
    // is shown.
    const { proccessList = [], staffList = [] } = this.history.data() ?? {};
    const steps = proccessList.toSorted(newestFirst).map((step) => stepOf(step, staffList));
    // The report comes last because it precedes all its steps in time.
    return [...steps, reportStepOf(this.data())];
  });
}
