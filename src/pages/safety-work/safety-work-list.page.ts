/*
 * Lets the user pick a period and kinds of safety work, and requests their counts. The submit
 * button builds a query from the two date signals and the chosen names, and `problem` has to
 * accept it before `count` sends it. A successful reply opens the detail page with the query and
 * the counts, while a failure shows a toast.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Chips } from '../../components/fields/chips.component';
import { DateField } from '../../components/fields/date-field.component';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import { isSessionOver } from '../../core/requests/api.service';
import { toPicker } from '../../core/texts/times';
import { SafetyWorkService, type SafetyWorkItem, type SafetyWorkQuery } from './safety-work.service';

/**
 * The `id` goes to the server and is the key of a count in the reply. The `name` is the label of
 * the chip, and must be unique because `submit` finds the chosen items by it.
 */
const ITEMS: readonly SafetyWorkItem[] = [
  { id: 'patrol', name: '安全巡查' },
  { id: 'trouble', name: '隐患排查' },
  { id: 'bull', name: '欺凌上报' },
  { id: 'dispute', name: '纠纷排查' },
  { id: 'drill', name: '安全演练' },
  { id: 'meeting', name: '安全会议' },
];

/** Counts the school's records by kind of safety work. */
@Component({
  selector: 'app-safety-work-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Chips, DateField, IonContent, IonFooter, PageHeader],
  template: `
    <ion-header heading="安全工作情况" />
    <ion-content>
      <section class="card">
        <h2 class="block">查询时间</h2>
        @for (end of range; track end.name) {
          <div class="row opens">
            <span class="name">{{ end.name }}</span>
            <app-date-field class="value" format="yyyy/MM/dd" required [label]="end.name" [(value)]="end.day" />
          </div>
        }
      </section>
      <section class="card">
        <h2 class="block">查询的安全项</h2>
        <app-chips class="block" [labels]="names" [(chosen)]="chosen" />
      </section>
    </ion-content>
    <ion-footer class="actions">
      <button class="main" [disabled]="count.busy()" (click)="submit()">提交</button>
    </ion-footer>
  `,
  styles: `
    app-chips {
      grid-template-columns: repeat(3, 1fr);
    }
  `,
})
export class SafetyWorkListPage {
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly service = inject(SafetyWorkService);
  private readonly util = inject(UtilService);

  protected readonly names = ITEMS.map(({ name }) => name);
  /**
   * The order matters: `submit` reads the first entry as the start and the second as the end.
   */
  protected readonly range = [
    { name: '开始时间', day: signal(toPicker()) },
    { name: '结束时间', day: signal(toPicker()) },
  ];
  protected readonly chosen = signal<readonly string[]>([]);

  protected readonly count = action((query: SafetyWorkQuery) => this.service.count(query), {
    cover: '查询中',
    silentAfterLeaving: true,
    // A reply without data becomes an empty record, so the detail page shows "-" in each row
    // instead of failing on null.
    done: (counts, form) => this.nav.push('SafetyWorkDetailPage', { form, data: counts ?? {} }),
    failed: (reply) => {
      // The reply's own message is shown for a refusal, a failure without a status and an ended
      // session. Other failures, such as a status 500 that isn't a refusal, get the general text.
      const hasReason = reply.refused || !reply.status || isSessionOver(reply);
      this.util.presentToast(hasReason ? reply.message : '查询失败，请重试');
    },
  });

  constructor() {
    preloadPages(() => ['SafetyWorkDetailPage']);
  }

  protected submit(): void {
    // Keeps the date and cuts off a time: "2026-12-31T08:00" becomes "2026-12-31".
    const [startDate = '', endDate = ''] = this.range.map(({ day }) => day().slice(0, 10));
    // Filtering `ITEMS` gives the items in their fixed order, whatever the order of the taps.
    const query = { startDate, endDate, list: ITEMS.filter(({ name }) => this.chosen().includes(name)) };
    const problem = this.problem(query);
    if (problem) this.util.presentToast(problem);
    else void this.count.run(query);
  }

  private problem({ startDate, endDate, list }: SafetyWorkQuery): string | undefined {
    // The first problem found is the one shown, so a missing permission hides mistakes in the
    // form.
    if (!this.profile.checkPermission('workstate:*')) return '抱歉：您无权限查看相关内容';
    // Texts in this format sort by time: "2026-09-30" is less than "2026-10-01". Equal dates pass,
    // so a period can be a single day.
    if (startDate > endDate) return '开始时间不能大于结束时间';
    return list.length ? undefined : '请选择要查询的安全项';
  }
}
