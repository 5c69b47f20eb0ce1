/*
 * Gathers a patrol plan in one `form` signal and hands it to the planning service. The texts and
 * counts shown are computed from that signal, so a change made through `set` refreshes them.
 * Methods that open a picker wait for its result and write it back, and an empty result leaves the
 * form as it was. The kind comes before the contents, and the dates before the monthly rule,
 * because the later picker needs the earlier answer. `submit` ties the check in `missingEntry` to
 * the release.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { removeCircleOutline } from 'ionicons/icons';
import { Chips } from '../../../components/fields/chips.component';
import { Choices } from '../../../components/fields/choices.component';
import { DateField } from '../../../components/fields/date-field.component';
import { PageHeader } from '../../../components/page/page-header.component';
import { UtilService } from '../../../core/dialogs/util.service';
import { NavService } from '../../../core/navigation/nav.service';
import { Page } from '../../../core/navigation/page';
import { action } from '../../../core/requests/action';
import type { SchoolArea } from '../../../core/school/school-area';
import { Constants } from '../../../core/texts/state-labels';
import { createRandomId } from '../../../core/texts/texts';
import { ionDateFormate } from '../../../core/texts/times';
import { StatePipe } from '../../../pipes/state.pipe';
import { dayText, type PatrolCycle, type PatrolKind } from '../patrol';
import { PlanningService } from './planning.service';
import { groupText, missingEntry, type Release, type ReleaseGroup } from './release';
import { NOTHING_PLANNED, WEEKDAYS, countPatrols, monthTimeText } from './schedule';

/**
 * Pairs of code and label in display order. A code without a label gets an empty text.
 */
const CYCLES = (['DAY', 'WEEK', 'MONTH', 'SPECIAL'] as const).map((code) => [code, Constants[code] ?? ''] as const);
/**
 * Units for the number from `countPatrols`: calendar weeks for WEEK, otherwise the number of dates
 * picked.
 */
const UNITS: Record<PatrolCycle, string> = { DAY: '天', WEEK: '周', MONTH: '个月', SPECIAL: '天' };
/**
 * The picker page for the contents of each kind. `selectKind` offers the keys as choices, so an
 * entry added here also becomes selectable.
 */
const PICKERS = { AREA: 'PatrolRegionPage', SECURITY: 'PatrolSecurityPage', DEVICE: 'PatrolEquipmentPage' } as const;

/** Form to release a plan: what is patrolled, by whom and when. */
@Component({
  selector: 'app-release-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Chips, Choices, DateField, IonContent, IonFooter, IonIcon, PageHeader, StatePipe],
  templateUrl: './release.page.html',
  styles: `
    .group {
      padding-block: 4px;
      padding-inline-end: 4px;
    }
    .group > .row {
      flex: 1;
      min-width: 0;
      padding: 4px 0;
    }
    .group .grow {
      display: grid;
    }
    .icon {
      color: var(--red);
    }
    .end {
      margin-inline-start: auto;
    }
  `,
})
export class ReleasePage {
  readonly page = inject(Page);
  /** A preselected area to patrol, such as a scanned one. */
  readonly area = input<SchoolArea>();

  private readonly nav = inject(NavService);
  private readonly planning = inject(PlanningService);
  private readonly util = inject(UtilService);

  protected readonly cycles = CYCLES;
  protected readonly weekdays = WEEKDAYS;
  /**
   * Starts afresh when `area` changes, which discards earlier entries. A given area yields one
   * group without members, so `missingEntry` still asks for them.
   */
  protected readonly form = linkedSignal<Release>(() => {
    const area = this.area();
    const groups = area ? [{ id: createRandomId(), areaList: [{ id: area.id, data: area }], userList: [] }] : [];
    return { ...NOTHING_PLANNED, type: 'DAY', patrolType: area ? 'AREA' : '', name: '', groups };
  });

  protected readonly isWeeklyOrMonthly = computed(() => ['WEEK', 'MONTH'].includes(this.form().type));
  /**
   * A weekly plan from Sunday 2024/05/05 to Monday 2024/05/06 gives "2周", since it touches two
   * calendar weeks. Without dates the text is empty rather than a zero.
   */
  protected readonly count = computed(() => {
    const { type, dates } = this.form();
    return dates.length ? `${countPatrols(type, dates)}${UNITS[type]}` : '';
  });
  /**
   * A weekly plan shows its first and last day as a period. Otherwise the list is cut after four
   * months or two days: three picked days appear as the first two followed by "...".
   */
  protected readonly dates = computed(() => {
    const { type, dates } = this.form();
    if (type === 'WEEK') return dates.map(dayText).join(' - ');
    const [most, text] = type === 'MONTH' ? [4, (date: number) => ionDateFormate(date, 'M月')] : [2, dayText];
    return dates.slice(0, most).map(text).join(' ') + (dates.length > most ? '...' : '');
  });
  protected readonly rule = computed(() =>
    monthTimeText(this.form().monthTime, this.form().dates).replaceAll(',', ' '),
  );
  /**
   * `pushWeek` counts from 1, the array from 0: 5 gives `WEEKDAYS[4]`, "周五". With null the list is
   * empty, so no day is marked.
   */
  protected readonly pushDay = computed(() => {
    const { pushWeek } = this.form();
    return pushWeek ? [WEEKDAYS[pushWeek - 1]!] : [];
  });

  protected readonly submit = action(() => this.planning.release(this.form()), {
    validate: () => missingEntry(this.form()),
    changes: 'patrol',
    done: () => {
      this.util.presentToast('提交成功');
      this.page.closeSoon();
    },
  });

  constructor() {
    addIcons({ removeCircleOutline });
  }

  /**
   * Builds a new object instead of changing the old one, because a signal notifies its readers
   * only when the value differs.
   */
  protected set(fields: Partial<Release>): void {
    this.form.update((form) => ({ ...form, ...fields }));
  }

  protected textOf({ areaList }: ReleaseGroup): string {
    return groupText(this.form().patrolType, areaList);
  }

  protected membersOf({ userList }: ReleaseGroup): string {
    return userList.map(({ name }) => name).join('、');
  }

  protected selectApp(): void {
    void this.nav.push('AppSelectPage', { area: this.area() });
  }

  /**
   * Dates are cleared because their meaning depends on the cycle: single days, the two ends of a
   * period, or months. Weekdays, reminder and monthly rule may stay, as `timeStr` leaves them out
   * for cycles that don't use them.
   */
  protected selectCycle(type: PatrolCycle): void {
    this.set({ type, dates: [], startTime: undefined, endTime: undefined, autoComplete: false });
  }

  /**
   * Another kind empties the groups, since `contentOf` would read their contents as the wrong
   * kind. Choosing the same kind again keeps them.
   */
  protected async selectKind(): Promise<void> {
    const kinds = Object.keys(PICKERS) as PatrolKind[];
    const choices = kinds.map((value) => ({ text: Constants[value] ?? '', value }));
    const patrolType = await this.util.choose('巡查类型', choices);
    if (patrolType && patrolType !== this.form().patrolType) this.set({ patrolType, groups: [] });
  }

  /**
   * Edits the group passed as `data`, or adds a new one without it. An edit finds its target by
   * `id`, so the picker has to return the id it was given; an added group gets a fresh one.
   */
  protected async selectContent(data?: ReleaseGroup): Promise<void> {
    const { patrolType, groups } = this.form();
    if (!patrolType) return this.util.presentToast('请选择巡查类型');
    const group = await this.nav.open(PICKERS[patrolType], { data, selectList: groups });
    if (!group) return;
    // Read again after the wait, so that changes made to the groups while the picker was open are
    // not overwritten.
    const current = this.form().groups;
    this.set({
      groups: data
        ? current.map((one) => (one.id === group.id ? group : one))
        : [...current, { ...group, id: createRandomId() }],
    });
  }

  protected async remove(group: ReleaseGroup): Promise<void> {
    if (!(await this.util.ask({ message: '确认移除该组人员？', cancel: '取消' }))) return;
    // Compares by identity, so `group` must be the very object held in the form; a copy would
    // remove nothing.
    this.set({ groups: this.form().groups.filter((one) => one !== group) });
  }

  protected async selectDates(): Promise<void> {
    const { type, dates } = this.form();
    const chosen =
      type === 'MONTH'
        ? await this.nav.modal('PatrolMonthpickerPage', { checkList: dates.length ? dates : undefined })
        : await this.nav.modal('PatrolDatepickerPage', { type, checkList: dates });
    // An empty choice counts as no answer and keeps the former dates.
    if (chosen?.length) this.set({ dates: chosen });
  }

  /**
   * Months are needed first because `monthTimeText` keeps just those rule days that fall in a
   * chosen month.
   */
  protected async selectRule(): Promise<void> {
    const { dates, monthTime } = this.form();
    if (!dates.length) return this.util.presentToast('请先选择日期');
    const rule = await this.nav.modal('PatrolMonthdatePage', { selectedMonth: dates, monthTime });
    if (rule) this.set({ monthTime: rule });
  }

  /**
   * "周三" has index 2 and is stored as 3. No label stores null, which means no reminder.
   */
  protected selectPushDay(label: string | undefined): void {
    this.set({ pushWeek: label ? WEEKDAYS.indexOf(label) + 1 : null });
  }
}
