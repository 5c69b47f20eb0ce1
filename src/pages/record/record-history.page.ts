/*
 * Turns each history entry of a record into a titled step, in the order in which the entries
 * arrive. The stage behind an entry is worked out from its state and results, and that stage's
 * fields then provide the labels and values. Entries that belong to no stage keep their title and
 * time but have no lines.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import type { RecordData } from '../../components/fields/field';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import type { Line } from '../../components/records/lines.component';
import { Steps } from '../../components/records/steps.component';
import { kindOf } from './kinds';
import { STEP_TITLES, reportLines, stageLines, type Stage } from './record-kind';
import { RecordService } from './record.service';

/** The history of a danger or a repair. Disputes have `DisputeHistoryPage`. */
@Component({
  selector: 'app-record-history-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadStateComponent, PageHeader, Steps],
  template: `
    <ion-header heading="历史记录" />
    <ion-content>
      @if (steps().length) {
        <app-steps [steps]="steps()" />
      } @else {
        <app-load-state [of]="history" empty="暂无历史记录" />
      }
    </ion-content>
  `,
})
export class RecordHistoryPage {
  readonly kind = input.required({ transform: kindOf });
  readonly id = input.required<string>();
  private readonly records = inject(RecordService);

  protected readonly history = loaded(
    () => this.id(),
    (id) => this.records.history(this.kind(), id),
  );
  /**
   * The state takes precedence over the handler's result for the title; an unknown code gives an
   * empty title.
   */
  protected readonly steps = computed(() =>
    (this.history.data() ?? []).map((step) => ({
      title: STEP_TITLES[step['state'] || step['processState']] ?? '',
      time: step['createTime'],
      lines: this.linesOf(step),
    })),
  );

  /**
   * The report gets the reporter's name, or 游客 if there is none, and the kind's own lines. The
   * other stages are listed field by field.
   */
  private linesOf(step: RecordData): Line[] {
    const name = this.stageNameOf(step);
    if (name === 'create') return [['上报人', step['creator']?.name ?? '游客'], ...reportLines(this.kind(), step)];
    const stage = this.kind().stages.find((one) => one.name === name);
    // `true` leaves out fields for money, which the detail page does show.
    return stage ? stageLines(stage, step, true) : [];
  }

  /**
   * Returns the name of a step's stage. The state alone isn't enough, because a record that was sent back gets an
   * earlier state again.
   */
  private stageNameOf(step: RecordData): Stage['name'] | undefined {
    // "CREATED" without a result is the original report; with one, such as "RETURN", it is a
    // handler's step. "ASSIGNED" is read the same way, as a dispatch or a handler's step.
    // "RESOLVED" belongs to the acceptance once an acceptance result is present. "CANCELED" falls
    // through to `undefined`.
    switch (step['state']) {
      case 'CREATED':
        return step['processState'] ? 'process' : 'create';
      case 'ASSIGNED':
        return step['processState'] ? 'process' : 'dispatch';
      case 'PROCESSING':
        return 'process';
      case 'RESOLVED':
        return step['verifyState'] || step['acceptResult'] ? 'accept' : 'process';
      case 'COMPLETED':
        return 'accept';
      default:
        return undefined;
    }
  }
}
