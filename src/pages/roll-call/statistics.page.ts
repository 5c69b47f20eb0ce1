/*
 * Shows the roll-call figures of one day, either as a ring chart for the whole school or as a
 * table of classes. The tab, the day and the half-day are signals that feed one load, `figures`,
 * whose result decides which of the two layouts the template draws. `shares` turns the school's
 * sums into percentages for the chart and its legend. Until there are figures, the page shows the
 * load state instead.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Choices, type Choice } from '../../components/fields/choices.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded, combineLoads } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Tabs } from '../../components/page/tabs.component';
import { UtilService } from '../../core/dialogs/util.service';
import type { Reply } from '../../core/requests/api.service';
import { RingChart } from './ring-chart.component';
import {
  HALF_DAYS,
  RollCallService,
  type ClassStatistics,
  type HalfDay,
  type SchoolStatistics,
} from './roll-call.service';
import { SchoolDayBar, chosenDay } from './school-day.component';
import { percent, sharesOf } from './shares';

/**
 * The loader sets one of the two fields, depending on the tab. The template tests `school` first
 * and takes its absence to mean the class table.
 */
interface Figures {
  school?: SchoolStatistics;
  classes?: ClassStatistics[];
}

/**
 * The loader compares the chosen tab with this object by identity, so `views` and `view` must hold
 * this very object. A copy with the same label would load the classes.
 */
const SCHOOL_TAB = { label: '全校汇总' };
const CLASSES_TAB = { label: '各班级汇总' };

@Component({
  selector: 'app-roll-call-statistics-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Choices, IonContent, LoadStateComponent, PageHeader, RingChart, SchoolDayBar, Tabs],
  template: `
    <ion-header heading="学生晨午检表汇总">
      <app-school-day below [day]="day" />
      <app-choices below aria-label="时段" [choices]="halfDays" [(chosen)]="half" />
      <app-tabs below [tabs]="views" [(chosen)]="view" (reselected)="figures.reload()" />
    </ion-header>
    <ion-content>
      @if (figures.data(); as data) {
        @if (data.school; as school) {
          <section class="card padded">
            <app-ring-chart [shares]="shares()" />
            <p class="total">全校学生：{{ school.count }}人</p>
            @for (share of shares(); track share.item) {
              <p class="row">
                <i [style.background]="share.colour"></i>
                <span class="grow">{{ share.item }}</span>
                <strong>{{ share.count }}</strong>
                <span class="percent">{{ percent(share.basisPoints) }}</span>
              </p>
            }
          </section>
        } @else {
          <table class="card">
            <thead>
              <tr>
                <th>年级</th>
                <th>班级</th>
                <th>到校率</th>
                <th>病假</th>
                <th>事假</th>
                <th>旷课</th>
              </tr>
            </thead>
            <tbody>
              @for (one of data.classes; track $index) {
                <tr>
                  <td>{{ one.grade_name }}</td>
                  <td>{{ one.class_name }}</td>
                  @if (one.per === undefined) {
                    <td class="soft" colspan="4">未点名</td>
                  } @else {
                    <td>{{ (one.per * 100).toFixed(2) }}%</td>
                    <td>{{ one.leave_sick }}</td>
                    <td>{{ one.leave_personal }}</td>
                    <td>{{ one.absence_count }}</td>
                  }
                </tr>
              } @empty {
                <tr>
                  <td colspan="6">暂无数据</td>
                </tr>
              }
            </tbody>
          </table>
        }
      } @else {
        <app-load-state [of]="loads" />
      }
    </ion-content>
  `,
  styles: `
    app-choices {
      padding: 4px var(--edge);
    }
    .total {
      margin: var(--gap) 0;
      text-align: center;
    }
    .row {
      padding-inline: 0;
    }
    i {
      width: 16px;
      height: 16px;
      border-radius: 4px;
    }
    .percent {
      width: 72px;
      text-align: end;
    }
    table {
      width: calc(100% - 2 * var(--edge));
      border-collapse: collapse;
      text-align: center;
    }
    th,
    td {
      height: var(--touch);
      padding: 0 4px;
      font-size: 15px;
    }
    th {
      color: var(--text-soft);
      font-size: var(--small);
      font-weight: 400;
    }
    tbody tr {
      border-top: 1px solid var(--line);
    }
  `,
})
export class RollCallStatisticsPage {
  private readonly rollCalls = inject(RollCallService);

  protected readonly views = [SCHOOL_TAB, CLASSES_TAB];
  /**
   * Puts 0 for the whole day before the half-days. `sharesOf` relies on this 0 to count each pupil
   * twice: 40 pupils with 40 morning calls leave 40 * 2 - 40 = 40 uncalled.
   */
  protected readonly halfDays: readonly Choice<HalfDay | 0>[] = [
    [0, '全天'],
    ...HALF_DAYS.map(({ id, label }) => [id, label] as const),
  ];
  protected readonly percent = percent;

  protected readonly view = signal(SCHOOL_TAB);
  protected readonly half = signal<HalfDay | 0>(0);
  protected readonly day = chosenDay();
  /**
   * Reads the tab, the date and the half-day in one place, so the loader works with a set of
   * values that belong together.
   */
  protected readonly figures = loaded(
    () => ({ view: this.view(), date: this.day.date(), half: this.half() }),
    async ({ view, date, half }): Promise<Reply<Figures | undefined>> => {
      if (view === SCHOOL_TAB) {
        const reply = await this.rollCalls.statistics(date, half);
        // Passes missing data on as it is. Wrapped in an object it would be truthy, and the
        // template would draw an empty class table instead of the load state.
        return reply.ok ? { ok: true, data: reply.data && { school: reply.data } } : reply;
      }
      const reply = await this.rollCalls.classStatistics(date, half);
      // Wraps even an empty list, so that the table appears with its row for no data.
      return reply.ok ? { ok: true, data: { classes: reply.data } } : reply;
    },
  );
  protected readonly loads = combineLoads(this.figures, this.day.schoolDay);
  /**
   * On the class tab and before the first load this works on {}, which gives four shares of 0% and
   * an uncalled share of 100%. The template doesn't show them, because it reads `shares` only when
   * there is school data.
   */
  protected readonly shares = computed(() => sharesOf(this.figures.data()?.school ?? {}, this.half()));

  constructor() {
    const util = inject(UtilService);
    // Runs again when the result of `problem` can have changed, since it reads the school day's
    // data. The service is injected outside, because the callback of an effect has no injection
    // context.
    effect(() => util.presentToast(this.day.problem()));
  }
}
