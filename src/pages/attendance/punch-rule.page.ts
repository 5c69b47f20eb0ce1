import { ChangeDetectionStrategy, Component, computed, inject, linkedSignal, signal, untracked } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { DateField } from '../../components/fields/date-field.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Tabs } from '../../components/page/tabs.component';
import { UtilService } from '../../core/dialogs/util.service';
import type { Reply } from '../../core/requests/api.service';
import { NAMELESS } from '../../core/texts/texts';
import { toPicker } from '../../core/texts/times';
import { PointCard } from './point-card.component';
import { RuleRatesService, type AttendanceRule, type RuleDay } from './rule-rates.service';

const SCHOOL_TAB = { label: '全校' };
const GRADE_TAB = { label: '年级' };
const NO_ROWS: Reply<never[]> = { ok: true, data: [] };

/** Attendance on one day, at each `PunchPoint` of the selected rule. */
@Component({
  selector: 'app-punch-rule-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DateField, IonContent, LoadStateComponent, PageHeader, PointCard, Tabs],
  template: `
    <ion-header [heading]="rule()?.attendanceRuleName || '考勤统计'">
      @if (rule()) {
        <button class="link" (click)="chooseRule()">切换规则</button>
      }
      <app-tabs below [tabs]="tabs()" [(chosen)]="tab" />
    </ion-header>
    <ion-content>
      <div class="card">
        <div class="row opens">
          <span class="name">日期</span>
          <app-date-field class="value" label="日期" format="yyyy/MM/dd" required [(value)]="date" />
        </div>
        @if (tab() === gradeTab && gradeList.data()?.length) {
          <button class="row opens" (click)="chooseGrade()">
            <span class="name">年级</span><span class="value">{{ grade()?.gradeName }}</span>
          </button>
        }
      </div>
      @if (emptyLoad(); as load) {
        <app-load-state [of]="load" empty="暂无相关数据" />
      } @else {
        @for (point of points.data(); track point) {
          <app-point-card [point]="point" [ruleDay]="ruleDay()!" />
        }
      }
    </ion-content>
  `,
})
export class PunchRulePage {
  private readonly rates = inject(RuleRatesService);
  private readonly util = inject(UtilService);

  protected readonly date = signal(toPicker());
  private readonly day = computed(() => this.date().slice(0, 10));

  private readonly rules = loaded(this.day, (day) => this.rates.rules(day));
  protected readonly rule = linkedSignal(() => this.rules.data()?.[0]);
  /** The previous tabs stay while there is no rule, for example during loading. */
  protected readonly tabs = linkedSignal<AttendanceRule | undefined, (typeof SCHOOL_TAB)[]>({
    source: this.rule,
    computation: (rule, before) =>
      rule
        ? rule.userType === 'STAFF'
          ? [SCHOOL_TAB]
          : [SCHOOL_TAB, GRADE_TAB]
        : (before?.value ?? [SCHOOL_TAB, GRADE_TAB]),
  });

  protected readonly gradeTab = GRADE_TAB;
  /** A new day or rule selects the whole school. A tab chosen while the rules were loading stays selected. */
  protected readonly tab = linkedSignal<{ day: string; rule?: AttendanceRule }, typeof SCHOOL_TAB>({
    source: () => ({ day: this.day(), rule: this.rule() }),
    computation: ({ day }, before) => {
      const wasLoading = before?.source.day === day && !before.source.rule;
      return wasLoading && this.tabs().includes(before.value) ? before.value : SCHOOL_TAB;
    },
  });
  protected readonly gradeList = loaded(
    () => (this.tab() === GRADE_TAB ? this.rule() : undefined),
    async (rule) => (rule ? this.rates.grades(this.day(), rule.attendanceRuleId) : NO_ROWS),
  );
  protected readonly grade = linkedSignal(() => this.gradeList.data()?.[0]);

  protected readonly ruleDay = computed((): RuleDay | undefined => {
    // `rule` changes a moment after `day`. A new day must not be combined with the old rule.
    const rule = this.rule();
    const date = untracked(this.day);
    if (!rule || this.tab() === SCHOOL_TAB) return rule && { rule, date };
    const gradeId = this.grade()?.gradeId;
    return gradeId === undefined ? undefined : { rule, date, gradeId };
  });
  protected readonly points = loaded(this.ruleDay, async (ruleDay) => (ruleDay ? this.rates.points(ruleDay) : NO_ROWS));

  /** The first list that is empty. Its state, such as an error, replaces the points. */
  protected readonly emptyLoad = computed(() =>
    [this.rules, ...(this.tab() === GRADE_TAB ? [this.gradeList] : []), this.points].find(
      (load) => !load.data()?.length,
    ),
  );

  protected async chooseRule(): Promise<void> {
    const rule = await this.chooseFrom(this.rules.data(), ({ attendanceRuleName }) => attendanceRuleName);
    if (rule) this.rule.set(rule);
  }

  protected async chooseGrade(): Promise<void> {
    const grade = await this.chooseFrom(this.gradeList.data(), ({ gradeName }) => gradeName);
    if (grade) this.grade.set(grade);
  }

  private chooseFrom<T>(all: readonly T[] = [], name: (one: T) => string | undefined): Promise<T | undefined> {
    return this.util.choose(
      '',
      all.map((value) => ({ text: name(value) || NAMELESS, value })),
    );
  }
}
