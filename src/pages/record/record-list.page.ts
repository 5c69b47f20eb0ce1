import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { scanOutline } from 'ionicons/icons';
import { FilterButtons, filtering, wordsAndDays } from '../../components/filter-buttons.component';
import { ListContent } from '../../components/list-content.component';
import { PageHeader } from '../../components/page-header.component';
import { pagedList } from '../../components/paged-list';
import { Tabs } from '../../components/tabs.component';
import type { SearchFilter } from '../../core/api.service';
import { NavService } from '../../core/nav.service';
import { ProfileService } from '../../core/profile.service';
import { whenSent } from '../../core/sent';
import { RowOf } from '../../directives/row-of.directive';
import { kindOf } from './kinds';
import { RecordRow, rowHeight } from './record-row.component';
import { RecordService, type SchoolRecord } from './record.service';
import { ReportButtons } from './report-buttons.component';
import { reporting } from './reporting';

interface Tab {
  label: string;
  state: SearchFilter;
  /** Of the user's own records, only those that name the user there. */
  mine?: Pick<SearchFilter, 'name' | 'op'>;
}

const is = (value: string | null): SearchFilter => ({ name: 'state', op: '=', value });
const TABS: readonly Tab[] = [
  { label: '全部', state: is(null) },
  { label: '待分派', state: is('CREATED') },
  {
    label: '待处理',
    state: { name: 'state', op: 'in', value: ['ASSIGNED', 'PROCESSING'] },
    mine: { name: 'handler', op: '*' },
  },
  { label: '待验收', state: is('RESOLVED'), mine: { name: 'acceptor', op: '*' } },
  { label: '已完成', state: is('COMPLETED') },
  { label: '已撤销', state: is('CANCELED'), mine: { name: 'createBy', op: '=' } },
];

/** The records of the current school: those that concern the user, or all of them. */
@Component({
  selector: 'app-record-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FilterButtons, IonIcon, ListContent, PageHeader, RecordRow, ReportButtons, RowOf, Tabs],
  templateUrl: './record-list.page.html',
  styles: `
    div {
      display: flex;
      padding-inline-end: var(--gap);
    }
  `,
})
export class RecordListPage {
  readonly kind = input.required({ transform: kindOf });

  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly records = inject(RecordService);

  protected readonly tabs = TABS;
  protected readonly tab = signal(TABS[1]!);
  protected readonly scopes = computed(() => {
    const { mine, school } = this.kind().texts;
    return [
      { label: mine, mine: true },
      { label: school, mine: false },
    ];
  });
  protected readonly scope = linkedSignal(() => this.scopes()[0]!);
  protected readonly filter = filtering(() => this.kind().filter);
  protected readonly rowHeight = rowHeight(false);
  protected readonly member = computed(() => this.profile.currentRet()?.domainUserId ?? '');

  private readonly conditions = computed((): SearchFilter[] => {
    const form = this.filter.form();
    if (!form) return [];
    return [
      ...wordsAndDays(form, 'description', 'createTime'),
      { name: 'areaId', op: '=', value: form.areaId },
      ...(this.kind().devices ? [{ name: 'deviceId', op: '=' as const, value: form.equipmentId }] : []),
    ];
  });

  protected readonly list = pagedList(
    () => {
      const [{ mine }, tab, member] = [this.scope(), this.tab(), this.member()];
      const own = mine && tab.mine ? [{ ...tab.mine, value: member }] : [];
      return { mine, filters: [tab.state, ...own, ...this.conditions()] };
    },
    ({ mine, filters }, page) => this.records.search(this.kind(), mine, filters, page),
  );
  protected readonly reporting = reporting(this.kind);

  constructor() {
    addIcons({ scanOutline });
    whenSent(
      () => this.kind().id,
      () => void this.list.reload(),
    );
  }

  protected open({ id }: SchoolRecord): void {
    void this.nav.push(`${this.kind().page}DetailPage`, { id });
  }
}
