import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import type { Told } from '../../components/fields/field';
import { Lines, type Line } from '../../components/lines.component';
import { LoadStateComponent } from '../../components/load-state.component';
import { loaded } from '../../components/loaded';
import { PageHeader } from '../../components/page-header.component';
import { kindOf } from './kinds';
import { reportLines, stageLines, type Stage } from './record-kind';
import { RecordService } from './record.service';

const TITLES: Record<string, string> = {
  CREATED: '上报信息',
  ASSIGNED: '已分派',
  PROCESSING: '持续处理中',
  PROCESSED: '已处理',
  RESOLVED: '已处理',
  COMPLETED: '已验收',
  CANCELED: '撤销',
  RETURN: '退回',
};

/** The steps that a record has gone through. */
@Component({
  selector: 'app-record-history-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, IonContent, Lines, LoadStateComponent, PageHeader],
  template: `
    <ion-header heading="历史记录" />
    <ion-content>
      @for (step of history.data(); track $index) {
        <article class="card padded" tabindex="0">
          <header>
            <h2 class="grow">{{ titleOf(step) }}</h2>
            <time class="soft small">{{ step['createTime'] | date: 'yyyy/MM/dd HH:mm' }}</time>
          </header>
          <app-lines [lines]="linesOf(step)" />
        </article>
      } @empty {
        <app-load-state [of]="history" empty="暂无历史记录" />
      }
    </ion-content>
  `,
  styles: `
    article {
      display: grid;
      gap: var(--gap);
    }
    header {
      display: flex;
      align-items: center;
    }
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

  protected titleOf({ state, processState }: Told): string {
    return TITLES[state || processState] ?? '';
  }

  protected linesOf(step: Told): Line[] {
    const name = this.stageOf(step);
    if (name === 'create') return [['上报人', step['creator']?.name ?? '游客'], ...reportLines(this.kind(), step)];
    const stage = this.kind().stages.find((one) => one.name === name);
    return stage ? stageLines(stage, step, true) : [];
  }

  /** What was done in this step; a state alone doesn't tell, as a record may have come back to it. */
  private stageOf(step: Told): Stage['name'] | undefined {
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
