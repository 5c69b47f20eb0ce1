import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Tabs } from '../../components/page/tabs.component';
import { Lines } from '../../components/records/lines.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { whenChanged } from '../../core/requests/record-changes';
import { Clock } from '../../core/texts/clock';
import { convertToDate } from '../../core/texts/times';
import {
  HALF_DAYS,
  REASONS,
  ROLL_CALL,
  RollCallService,
  countsOf,
  isCalled,
  weekText,
  type HalfDay,
} from './roll-call.service';

@Component({
  selector: 'app-roll-call-detail-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonFooter, Lines, LoadStateComponent, PageHeader, Tabs],
  template: `
    <ion-header heading="学生晨午检表">
      @if (half(); as tab) {
        <app-tabs below [tabs]="halfDays()" [chosen]="tab" (chosenChange)="chosen.set($event.id)" />
      }
    </ion-header>
    <ion-content>
      @if (record.data(); as data) {
        <section class="card padded"><app-lines [lines]="facts()" /></section>
        <section class="card padded">
          <h2>考勤汇总信息</h2>
          <app-lines [lines]="sums()" />
        </section>
        <section class="card">
          <h2 class="row">未到校学生名单</h2>
          @for (one of missing(); track one) {
            <p class="row">
              <span class="soft">{{ $index + 1 }}</span>
              <strong>{{ one.studentName }}</strong>
              @if (reasons[one.state]; as reason) {
                <span class="tag {{ reason.colour }}">{{ reason.label }}</span>
              }
              <span class="value">{{ one.remark }}</span>
            </p>
          }
          @if (!data.itemList?.length) {
            <p class="row soft">暂无数据</p>
          }
        </section>
      } @else {
        <app-load-state [of]="record" />
      }
    </ion-content>
    @if (isToday()) {
      <ion-footer class="actions"><button class="main" (click)="edit()">修改</button></ion-footer>
    }
  `,
  styles: `
    .padded h2 {
      margin-bottom: var(--gap);
    }
  `,
})
export class RollCallDetailPage {
  readonly id = input('');
  readonly timeTypeId = input<HalfDay>();

  private readonly clock = inject(Clock);
  private readonly nav = inject(NavService);
  private readonly rollCalls = inject(RollCallService);

  protected readonly reasons = Object.fromEntries(REASONS.map((reason) => [reason.id, reason]));
  protected readonly record = loaded(this.id, (id) => this.rollCalls.record(id));
  protected readonly halfDays = computed(() =>
    HALF_DAYS.filter(({ id }) => isCalled(this.record.data()?.studentCheck ?? {}, id)),
  );
  protected readonly chosen = linkedSignal(() => this.timeTypeId());
  /** Undefined if no roll was called. The page then shows the afternoon. */
  protected readonly half = computed(
    () => this.halfDays().find(({ id }) => id === this.chosen()) ?? this.halfDays()[0],
  );
  /** The service accepts corrections only on the day of the roll-call. */
  protected readonly isToday = computed(
    () => this.record.data()?.studentCheck.date === convertToDate(this.clock.today()),
  );

  protected readonly facts = computed(() => {
    const { studentCheck, creator } = this.record.data()!;
    return [
      ['班级', studentCheck.className],
      ['填报人', creator?.name],
      ['填报时间', [studentCheck.date, weekText(studentCheck), this.half()?.label].filter(Boolean).join(' ')],
    ] as const;
  });
  protected readonly sums = computed(() => {
    const counts = countsOf(this.record.data()!.studentCheck, this.half()?.id ?? 2);
    return [
      ['班级总人数', text(counts.total)],
      ['到校总人数', text(counts.present)],
      ['病假人数', text(counts.sick)],
      ['事假人数', text(counts.personal)],
      ['旷课人数', text(counts.truant)],
    ] as const;
  });
  protected readonly missing = computed(() =>
    (this.record.data()?.itemList ?? []).filter(({ timeType }) => (timeType === 1) === (this.half()?.id === 1)),
  );

  constructor() {
    preloadPages(() => (this.isToday() ? ['StudentCheckEditPage'] : []));
    whenChanged(
      () => ROLL_CALL,
      () => void this.record.reload(),
    );
  }

  protected edit(): void {
    void this.nav.push('StudentCheckEditPage', { id: this.id(), timeTypeId: this.half()?.id });
  }
}

const text = (count?: number) => (count === undefined ? '' : `${count}`);
