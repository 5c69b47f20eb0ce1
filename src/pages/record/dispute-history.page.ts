/*
 * Shows the steps taken on one dispute, newest first, with the report itself as a separate block
 * below them. The record and its history are two loads for the same `id`, and the template waits
 * for the record before it shows either part. Each history step is first reduced to state codes,
 * which then pick its title and the lines it gets. An effect hands the reporter's id to
 * `MembersService`, which `reported` asks for the name.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import type { RecordData } from '../../components/fields/field';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import type { Line } from '../../components/records/lines.component';
import { Steps, type Step } from '../../components/records/steps.component';
import { MembersService } from '../../core/school/members.service';
import { newestFirst } from '../../core/texts/times';
import { DISPUTE } from './dispute';
import { STEP_TITLES, reportLines, stageLines } from './record-kind';
import { RecordService } from './record.service';

/**
 * Overrides two shared titles; the other codes keep the wording from `STEP_TITLES`.
 */
const TITLES: typeof STEP_TITLES = { ...STEP_TITLES, RESOLVED: '已化解', COMPLETED: '已完成' };
/**
 * Also decides which codes get result lines: `resultLines` returns nothing for a code without an
 * entry here, such as "ASSIGNED".
 */
const RESULTS: Record<string, string> = {
  PROCESSING: '持续处理中',
  PROCESSED: '已处理',
  RESOLVED: '已处理',
  COMPLETED: '已处理',
  CANCELED: '已撤销',
  RETURN: '已退回',
};

@Component({
  selector: 'app-dispute-history-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadStateComponent, PageHeader, Steps],
  template: `
    <ion-header heading="历史记录" />
    <ion-content>
      @if (record.data()) {
        @if (history.data()) {
          <app-steps [steps]="steps()" />
        } @else {
          <app-load-state [of]="history" />
        }
        <app-steps [steps]="reported()" />
      } @else {
        <app-load-state [of]="record" />
      }
    </ion-content>
  `,
})
export class DisputeHistoryPage {
  readonly id = input.required<string>();
  private readonly members = inject(MembersService);
  private readonly records = inject(RecordService);

  protected readonly record = loaded(
    () => this.id(),
    (id) => this.records.read(DISPUTE, id),
  );
  protected readonly history = loaded(
    () => this.id(),
    (id) => this.records.history(DISPUTE, id),
  );
  /**
   * The first report is filtered out because `reported` shows it. A dispute sent back to "CREATED"
   * stays, since its codes are just "RETURN". A step with the state "ASSIGNED" and the result
   * "RETURN" has both codes: it is titled 已分派 and lists the dispatch lines, then the return lines.
   * `map` and `filter` create new arrays, so `sort` doesn't reorder the loaded history.
   */
  protected readonly steps = computed(() =>
    (this.history.data() ?? [])
      .map((step) => ({ step, codes: codesOf(step) }))
      .filter(({ codes }) => codes[0] !== 'CREATED')
      .sort((a, b) => newestFirst(a.step, b.step))
      .map(({ step, codes }): Step => ({
        title: TITLES[codes[0]!] ?? '',
        time: step['createTime'],
        lines: codes.flatMap((code) => (code === 'ASSIGNED' ? dispatchLines(step) : resultLines(step, code))),
        media: step['images'],
      })),
  );
  protected readonly reported = computed((): Step[] => {
    const record = this.record.data();
    if (!record) return [];
    const { createBy = '', creator, createTime, audio, images } = record;
    const reporter = this.members.nameOf(createBy, creator?.name ?? '游客');
    const lines: Line[] = [['上报人', reporter], ...reportLines(DISPUTE, record)];
    return [{ title: '上报信息', time: createTime, lines, voice: audio, media: images }];
  });

  constructor() {
    // Runs again when the record arrives or changes; a report without `createBy` triggers no
    // request.
    effect(() => {
      const createBy = this.record.data()?.createBy;
      if (createBy) void this.members.load([createBy]);
    });
  }
}

/**
 * Returns the state codes of a history step, the one for the title first. If a handler sent the dispute back, "RETURN"
 * is one of them, and the states "CREATED" and "PROCESSING" are left out.
 */
function codesOf({ recordState = '', processState }: RecordData): string[] {
  if (processState !== 'RETURN') return [recordState || processState];
  return ['', 'CREATED', 'PROCESSING', 'RETURN'].includes(recordState) ? ['RETURN'] : [recordState, 'RETURN'];
}

/**
 * A history step keeps the handlers in `handlerInfos` and the suggestion in `description`, while
 * the stage's fields read `handlers` and `defuseSuggest`. Both are therefore renamed, after the
 * spread so that they win.
 */
function dispatchLines({ handlerInfos, description, ...step }: RecordData): Line[] {
  const dispatch = DISPUTE.stages.find(({ name }) => name === 'dispatch')!;
  const fields = dispatch.fields.filter(({ key }) => key !== 'police');
  return stageLines({ ...dispatch, fields }, { ...step, handlers: handlerInfos, defuseSuggest: description || '无' });
}

function resultLines({ description }: RecordData, code: string): Line[] {
  // A cancelled dispute gets no note. Other results show 无 if the description is empty.
  const note: Line[] = code === 'CANCELED' ? [] : [['处理补充说明', description || '无']];
  return RESULTS[code] ? [['处理状态', RESULTS[code]], ...note] : [];
}
