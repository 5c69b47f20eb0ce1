/*
 * Shows one filed monthly report, read-only. A single request by `id` supplies everything, and the
 * computed values reshape its reply for the sections of the template: general lines, activity
 * counts, accident types and accident records. They fall back to empty values, so they can be read
 * before the reply arrives. A long table of types starts folded and can be unfolded once.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Lines, type Line } from '../../components/records/lines.component';
import { formatTime } from '../../core/texts/days';
import { mToMs } from '../../core/texts/times';
import { AccidentCounts } from './accident-counts.component';
import { MonthReportService, type AccidentRecord } from './month-report.service';

/** How many accident types the folded table shows. */
const TYPES_SHOWN = 7;
/**
 * Takes the place of the records if the report has none, so the section says "无" instead of being
 * blank under its heading.
 */
const NO_ACCIDENT: AccidentRecord = { accidentDate: '', accidentMark: '无', accidentDescribe: '无' };

/**
 * The accident table is used without `editable`, so it shows every type it is given, including
 * those whose `state` is off, and prints 0 for an empty count.
 */
@Component({
  selector: 'app-month-report-detail-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AccidentCounts, DatePipe, IonContent, Lines, LoadStateComponent, PageHeader],
  template: `
    <ion-header heading="安全月报详情" />
    <ion-content>
      @if (report.data(); as data) {
        <section class="card padded">
          <h2>月度概括</h2>
          <p class="soft small">上报时间：{{ mToMs(data.createTime) | date: 'yyyy-MM-dd HH:mm:ss' }}</p>
          <app-lines [lines]="about()" />
          @for (count of activity(); track count[0]) {
            <p class="count">
              <span class="soft">{{ count[0] }}:</span> {{ count[1] }}
            </p>
          }
        </section>
        <section class="card padded">
          <h2>安全生产责任事故情况</h2>
          <app-accident-counts [counts]="folded() ? types().slice(0, typesShown) : types()" />
          @if (folded()) {
            <button class="link" (click)="unfolded.set(true)">共{{ types().length }}项点击展开查看></button>
          }
        </section>
        <section class="card">
          <h2 class="block">事故记录</h2>
          @for (accident of accidents(); track $index) {
            <div class="block">
              <p><span class="soft">发生事故日期</span> {{ formatTime(accident.accidentDate, 'yyyy-MM-dd') }}</p>
              <p class="soft">事故简况:</p>
              <p class="text">{{ accident.accidentMark }}</p>
              <p class="soft">伤亡人姓名/死亡或受伤:</p>
              <p class="text">{{ accident.accidentDescribe }}</p>
            </div>
          }
        </section>
        <section class="card padded">
          <h2>上访维稳及生产情况</h2>
          <p class="soft">上访维稳综治情况:</p>
          <p class="text">{{ data.comprehensive }}</p>
          <p class="soft">安全生产情况:</p>
          <p class="text">{{ data.production }}</p>
        </section>
      } @else {
        <app-load-state [of]="report" />
      }
    </ion-content>
  `,
  styles: `
    h2 + * {
      margin-top: 8px;
    }
    .small {
      margin-bottom: 8px;
    }
    .count {
      margin-top: 8px;
      overflow-wrap: anywhere;
    }
    .text {
      margin-bottom: 8px;
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
    .link {
      width: 100%;
    }
  `,
})
export class MonthReportDetailPage {
  readonly id = input('');
  private readonly service = inject(MonthReportService);

  protected readonly report = loaded(
    () => this.id(),
    (id) => this.service.report(id),
  );
  /**
   * Rebuilt whenever the report changes. Only the school's name has a text of its own for a
   * missing value; the other values are passed on as they come.
   */
  protected readonly about = computed((): Line[] => {
    const { reportDate, orgName, securityName, author, mobile } = this.report.data() ?? {};
    return [
      ['月报日期', formatTime(reportDate, 'yyyy年MM月')],
      ['单位', orgName || '未知'],
      ['安全责任人', securityName],
      ['填报人', author],
      ['电话', mobile],
    ];
  });
  /**
   * Kept apart from `about`, because the template gives each of these long labels a paragraph of
   * its own. A count of 0 is shown as "0", while a missing one leaves the place after the colon
   * blank.
   */
  protected readonly activity = computed(() => {
    const { securityActivityNum, securityPartakeNum } = this.report.data() ?? {};
    return [
      ['本月开展安全教育宣传活动次数', securityActivityNum],
      ['安全宣传教育参与人数', securityPartakeNum],
    ];
  });
  /**
   * The full list, also when the table is folded: the button takes the total from it.
   */
  protected readonly types = computed(() => this.report.data()?.accidentList ?? []);
  protected readonly accidents = computed(() => {
    const records = this.report.data()?.recordList ?? [];
    return records.length ? records : [NO_ACCIDENT];
  });
  protected readonly typesShown = TYPES_SHOWN;
  /**
   * Nothing on this page sets it back to false, so the button disappears after one tap and the
   * table stays complete.
   */
  protected readonly unfolded = signal(false);
  /**
   * With exactly 7 types there is nothing to fold. With 8, the table shows the first 7 and the
   * button reads "共8项". Cutting from the end keeps the row numbers right, since the table counts
   * from its first row.
   */
  protected readonly folded = computed(() => this.types().length > TYPES_SHOWN && !this.unfolded());
  protected readonly formatTime = formatTime;
  /**
   * Template expressions reach only members of the class, so the imported functions are repeated
   * here.
   */
  protected readonly mToMs = mToMs;

  constructor() {
    closeWhenRefused(this.report);
  }
}
