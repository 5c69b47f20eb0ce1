/*
 * Collects a school's monthly safety report and submits it. The reporter, summary and situation
 * fields share one draft, while each accident has a draft of its own, and the deaths and injuries
 * by type live in `counts`. The chosen month drives `monthCheck`, which tells whether the month is
 * already reported and supplies defaults for two summary fields. On submit, `send` makes sure that
 * the accident types are loaded, `problem` validates, and `report` merges all parts into one body.
 * Messages about both background requests come from the effects in the constructor.
 */
import { formatDate } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  computed,
  effect,
  inject,
  linkedSignal,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Draft } from '../../components/fields/draft';
import { day, readOnlyText, line, text } from '../../components/fields/field';
import { FieldForm } from '../../components/fields/field-form.component';
import { scrollAndHighlight } from '../../components/fields/scroll-and-highlight';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService, refusalText } from '../../core/dialogs/util.service';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import { toPicker, type PickerTime } from '../../core/texts/times';
import { AccidentCounts } from './accident-counts.component';
import {
  MONTH_REPORT,
  MonthReportService,
  TOO_LATE,
  type AccidentRecord,
  type AccidentTypeCount,
  type MonthCheck,
  type MonthReport,
} from './month-report.service';

const MAX_ACCIDENTS = 5;
/** Long enough for any text. The default is 100. */
const MAX_CHARACTERS = 2000;

/**
 * Each accident gets its own draft, because all accidents use the same field names and would
 * otherwise share one body. From the second on, the date label carries the number, as in "(2)
 * 发生事故日期".
 */
function createAccident(number: number) {
  const date = day('accidentDate', `${number > 1 ? `(${number}) ` : ''}发生事故日期`);
  const mark = text('accidentMark', '事故简况', '请简要描述事故发生情况', '', MAX_CHARACTERS);
  const described = text(
    'accidentDescribe',
    '伤亡人姓名/死亡或受伤',
    '请记录下伤亡情况及伤亡人的姓名信息',
    '',
    MAX_CHARACTERS,
  );
  return { fields: [date, mark, described], draft: new Draft() };
}

@Component({
  selector: 'app-month-report-add-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AccidentCounts, FieldForm, IonContent, IonFooter, LoadStateComponent, PageHeader],
  template: `
    <ion-header heading="安全月报提交" />
    <ion-content>
      <app-field-form [fields]="reporter" [draft]="draft" />
      <app-field-form heading="月度概括" [fields]="summary" [draft]="draft" />
      <section #accidentTypes class="card padded">
        <h2>安全生产责任事故情况</h2>
        @if (types.data()) {
          <app-accident-counts editable [(counts)]="counts" />
          <button class="link" (click)="selectTypes()">+ 选择需要填报的事故类型</button>
          <p class="soft small">注：未选择的事故类别默认统计值为0</p>
        } @else {
          <app-load-state [of]="types" />
        }
      </section>
      @for (one of accidents(); track one) {
        <app-field-form below [heading]="$first ? '事故记录' : ''" [fields]="one.fields" [draft]="one.draft" />
      }
      <button class="link more" (click)="addAccident()">+ 添加事故记录</button>
      <app-field-form below heading="上访维稳及生产情况" [fields]="situation" [draft]="draft" />
    </ion-content>
    <ion-footer class="actions">
      <button class="main" [disabled]="submit.busy()" (click)="send()">提交</button>
    </ion-footer>
  `,
  styles: `
    h2 {
      margin-bottom: 8px;
    }
    .more {
      margin: 0 var(--edge);
    }
    app-load-state {
      padding: var(--gap);
    }
  `,
})
export class MonthReportAddPage {
  readonly page = inject<Page<void>>(Page);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly service = inject(MonthReportService);
  private readonly util = inject(UtilService);

  /**
   * Fixed when the page is created, so all dates in one report get the same time of day, even
   * after a second attempt to submit.
   */
  private readonly openedAt = toPicker();
  protected readonly draft = new Draft();
  /**
   * Read once, so the report stays with the school that was current when the form was opened.
   */
  private readonly school = this.profile.currentRet()?.domainInfo;

  protected readonly reporter = [
    readOnlyText('单位', () => this.school?.name ?? ''),
    line('author', '填报人', '请输入您的姓名', '请输入填报人', {
      defaultValue: () => this.profile.user()?.realName || this.profile.user()?.name || '',
    }),
    line('mobile', '联系方式', '请输入您的手机号码', '请输入联系方式', {
      keys: 'tel',
      max: 11,
      defaultValue: () => this.profile.user()?.phone ?? '',
    }),
  ];
  /**
   * Kept as a member because the month check, the report's title and its date read it, and
   * `problem` marks it as invalid.
   */
  private readonly month = day('reportDate', '月报日期', 'month');
  protected readonly summary = [
    this.month,
    line('securityName', '安全责任人', '请输入安全责任人姓名', '请输入安全责任人'),
    line('securityActivityNum', '本月开展安全教育宣传活动次数', '填写数字', '请输入宣传次数', {
      keys: 'numeric',
      // Must be a function: `monthCheck`, which `countOf` reads, is declared further down and
      // doesn't exist yet when this array is built.
      defaultValue: () => this.countOf('trainCount'),
    }),
    line('securityPartakeNum', '安全宣传教育参与人数', '填写数字', '请输入参与人数', {
      keys: 'numeric',
      defaultValue: () => this.countOf('trainNUm'),
    }),
  ];
  protected readonly situation = [
    text('comprehensive', '上访维稳综治情况', '在此填写上访维稳综治情况', '请输入上访维稳综治情况', MAX_CHARACTERS),
    text('production', '安全生产情况', '在此填写安全生产情况', '请输入安全生产情况', MAX_CHARACTERS),
  ];
  /**
   * Starts with one blank accident, so the form is visible at once. If it stays blank, `report`
   * leaves it out.
   */
  protected readonly accidents = signal([createAccident(1)]);

  protected readonly types = loaded(
    () => undefined,
    () => this.service.accidentTypes(),
  );
  /** Initially, the first two types are chosen. */
  protected readonly counts = linkedSignal(() =>
    (this.types.data() ?? []).map(({ id, accidentName = '' }, index): AccidentTypeCount => ({
      symAtypeId: id,
      symAtypeName: accidentName,
      deathNum: '',
      injuriesNum: '',
      state: index < 2,
    })),
  );
  /**
   * Whether the page closes if the request for the accident types is refused. True only for the first request, and only
   * until the user taps submit: closing later would lose the user's input.
   */
  private closesOnRefusal = true;
  private readonly typesPart = viewChild.required<ElementRef<HTMLElement>>('accidentTypes');

  /**
   * Only year and month are passed on: "2024-05-17" and "2024-05-01" both give "2024-05".
   */
  private readonly monthCheck = loaded(
    () => this.draft.of(this.month)().slice(0, 7),
    (month) => this.service.check(month),
  );
  /**
   * Also false while there is no answer, so a check that is pending or has failed doesn't block
   * submitting. In that case the service's reply to the save decides.
   */
  private readonly isMonthTaken = computed(() => !!this.monthCheck.data()?.flag);

  protected readonly submit = action(() => this.service.save(this.report()), {
    validate: () => this.problem(),
    warn: (problem) => this.util.ionAlert(problem),
    cover: '提交中',
    changes: MONTH_REPORT,
    done: () => {
      this.util.presentToast('保存成功');
      this.page.closeSoon(undefined, 2000);
    },
    failed: (reply) => {
      const { refused, message } = reply;
      // Compared by identity, so the service must return this very object for the case to be
      // recognized.
      if (reply === TOO_LATE) return this.util.ionAlert(message);
      this.util.presentToast(refused ? '保存失败' : message);
      // A refusal may mean that the month has been reported in the meantime. Asking again updates
      // `isMonthTaken` and with it the alert and the validation.
      if (refused) void this.monthCheck.reload();
    },
  });

  constructor() {
    preloadPages(() => ['MonthReportSelectPage']);
    effect(() => {
      // Waits until the page is shown. `untracked` keeps the signals that the text reads, such as
      // the chosen date, from becoming reasons to run this effect again.
      if (this.page.shown() && this.isMonthTaken()) untracked(() => this.util.ionAlert(this.monthTakenText()));
    });
    effect(() => {
      const { data, loading, message, refusalCode } = this.monthCheck;
      // A refused check is passed over here, because `countOf` then falls back to "0" and the form
      // remains usable.
      if (!data() && !loading() && !refusalCode()) this.util.presentToast(message());
    });
    effect(() => {
      const { loading, message, refusalCode } = this.types;
      // Returning early also leaves `closesOnRefusal` as it is, so the flag is used up by the
      // first finished request and not by the start of one.
      if (loading()) return;
      const code = refusalCode();
      this.util.presentToast(code ? refusalText(code) : message());
      if (code && this.closesOnRefusal) this.page.closeSoon(undefined, 2000);
      this.closesOnRefusal = false;
    });
  }

  /**
   * Submits the report. If the accident types aren't loaded, loads them instead, because the report contains the deaths
   * and injuries for each type.
   */
  protected send(): void {
    if (this.types.data()) return void this.submit.run();
    // Also matters while the first request is still running: the user has begun to submit, so a
    // refusal that arrives now must not close the page.
    this.closesOnRefusal = false;
    scrollAndHighlight(this.typesPart().nativeElement);
    // A request that is already running is left alone instead of being started twice.
    if (!this.types.loading()) void this.types.reload();
  }

  /**
   * Hands the picker the types with numbered names, such as "3." before the third, and gets back
   * the chosen ids. Closing it without a result changes nothing, but an empty array is a valid
   * choice and deselects all types. Numbers entered for a deselected type are kept and reappear if
   * it is chosen again, though `report` sends 0 for it meanwhile.
   */
  protected async selectTypes(): Promise<void> {
    const data = this.counts().map(({ symAtypeId: id, symAtypeName, state: checked }, index) => {
      return { id, name: `${index + 1}.${symAtypeName}`, checked };
    });
    const chosen = await this.nav.modal('MonthReportSelectPage', { data }, { cssClass: 'sheet' });
    if (!chosen) return;
    this.counts.update((counts) => counts.map((one) => ({ ...one, state: chosen.includes(one.symAtypeId) })));
  }

  protected addAccident(): void {
    const number = this.accidents().length + 1;
    // With four accidents the number is 5 and the form is added. With five it is 6, and the alert
    // appears instead.
    if (number > MAX_ACCIDENTS) this.util.ionAlert(`最多${MAX_ACCIDENTS}条事故记录`);
    else this.accidents.update((accidents) => [...accidents, createAccident(number)]);
  }

  /** Returns "" until the count is loaded, and "0" if the service has none or refuses. */
  private countOf(count: keyof Omit<MonthCheck, 'flag'>): string {
    const { data, loading, refusalCode } = this.monthCheck;
    // A failure without a refusal code also gives "", so the form doesn't suggest a 0 that the
    // service never reported. Data that is already there is used even during a reload.
    if (data() === undefined && (loading() || !refusalCode())) return '';
    return `${data()?.[count] ?? 0}`;
  }

  private monthText(): string {
    return formatDate(this.draft.of(this.month)(), 'yyyy年MM月', 'en', 'UTC');
  }

  private monthTakenText(): string {
    return `${this.monthText()}份的月报已存在，请选择其他月份`;
  }

  /**
   * A taken month is reported before any missing field, since the report couldn't be filed anyway.
   * The accident forms aren't checked, because accidents are optional.
   */
  private problem(): string | undefined {
    if (!this.isMonthTaken()) return this.draft.check([...this.reporter, ...this.summary, ...this.situation]);
    this.draft.invalidField.set(this.month);
    return this.monthTakenText();
  }

  private report(): MonthReport {
    const { month, draft } = this;
    // The members after the spread replace those from the form, so `reportDate` becomes the first
    // day of the month whatever day the draft holds. Types that aren't chosen are sent with 0
    // instead of being left out, and an empty input also becomes 0, because `Number('')` is 0. An
    // accident with neither a summary nor a description is dropped, even if it has a date.
    return {
      ...(draft.body([...this.reporter, ...this.summary, ...this.situation]) as MonthReport),
      orgId: this.school?.id ?? '',
      orgName: this.school?.name ?? '',
      reportTitle: `${this.monthText()}校园安全月报`,
      reportStatus: 0,
      enabled: true,
      reportDate: this.withTime(`${draft.of(month)().slice(0, 7)}-01`),
      accidentList: this.counts().map((one) => ({
        ...one,
        deathNum: one.state ? Number(one.deathNum) : 0,
        injuriesNum: one.state ? Number(one.injuriesNum) : 0,
      })),
      recordList: this.accidents()
        .map(({ draft, fields }) => draft.body(fields) as AccidentRecord)
        .filter(({ accidentMark, accidentDescribe }) => accidentMark || accidentDescribe)
        .map(({ accidentDate, accidentMark = '', accidentDescribe = '' }) => {
          return { accidentDate: this.withTime(accidentDate), accidentMark, accidentDescribe };
        }),
    };
  }

  /** Adds the time at which the form was opened, because the service requires a time. */
  private withTime(day: PickerTime): string {
    // Skips the separator at position 10: for the day "2024-05-01" and a form opened at 14:03:09,
    // the result is "2024-05-01 14:03:09".
    return `${day.slice(0, 10)} ${this.openedAt.slice(11, 19)}`;
  }
}
