/*
 * Collects the conditions for a list and hands them over in one of two ways: by closing the page
 * with them, or by turning them into the query of an export address. The `type` input picks an
 * entry of `KINDS`, which holds the texts, the flags for optional fields and the export address.
 * The dates stay apart from the other conditions, in `start` and `end`, until `conditions()` joins
 * them for either way out. The choosers open another page or a dialog and change nothing when no
 * choice comes back.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { UtilService } from '../../core/dialogs/util.service';
import { DownloadService } from '../../core/files/download.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { HttpService } from '../../core/requests/http.service';
import type { SchoolArea } from '../../core/school/school-area';
import type { ApiKey } from '../../core/setting.service';
import { Constants } from '../../core/texts/state-labels';
import { fixDate, type PickerTime } from '../../core/texts/times';
import { DateField } from '../fields/date-field.component';

export interface FilterForm {
  name?: string;
  /** "2026-03-01 00:00:00", in local time. */
  startTime?: string;
  /** "2026-03-31 23:59:59", in local time. */
  endTime?: string;
  /** "2026-03-01". */
  startTimeStr?: string;
  /** "2026-03-31". */
  endTimeStr?: string;
  /**
   * Null, together with an empty `areaId`, once the user has picked an entry without an id.
   * Undefined as long as no area has been picked.
   */
  area?: SchoolArea | null;
  areaId?: string;
  equipment?: { id: string; name: string };
  equipmentId?: string;
  patrolType?: 'AREA' | 'SECURITY' | 'DEVICE';
  activeState?: '' | 'NEW' | 'CHECKED';
}

interface Kind {
  keywordHint: string;
  timeLabel: string;
  areaLabel?: string;
  equipment?: true;
  patrol?: true;
  export?: { base: ApiKey; path: string; name: string };
}

/**
 * `satisfies` checks the entries but keeps their keys, so `FilterKind` is the union of these names
 * instead of any string.
 */
const KINDS = {
  danger: {
    keywordHint: '隐患文字描述',
    timeLabel: '上报时间',
    areaLabel: '上报区域',
    export: { base: 'danger_url', path: '/v1/danger/export', name: '隐患排查列表' },
  },
  dispute: {
    keywordHint: '纠纷文字描述',
    timeLabel: '上报时间',
    areaLabel: '上报区域',
    export: { base: 'dispute_url', path: '/v1/dispute/export', name: '纠纷排查列表' },
  },
  repair: {
    keywordHint: '报修文字描述',
    timeLabel: '上报时间',
    areaLabel: '上报区域',
    equipment: true,
    export: { base: 'equipment_url', path: '/v1/repair/export/school', name: '设备报修列表' },
  },
  patrol: { keywordHint: '任务名称', timeLabel: '巡查时间', areaLabel: '巡查区域' },
  patrolTask: { keywordHint: '任务名称', timeLabel: '巡查时间', patrol: true },
} satisfies Record<string, Kind>;

export type FilterKind = keyof typeof KINDS;

const STATES = { '': '全部', NEW: '未巡查', CHECKED: '已巡查' };

/** A sheet for filtering a list of records. Returns the conditions, or exports the matching records. */
@Component({
  selector: 'app-filter-modal-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DateField],
  templateUrl: './filter-modal.page.html',
  styleUrl: './sheet.css',
})
export class FilterModalPage {
  readonly page = inject<Page<FilterForm>>(Page);
  readonly type = input<FilterKind>('danger');
  /** Whether disputes can be exported. No page sets this yet. */
  readonly hasExport = input(false);

  private readonly nav = inject(NavService);
  private readonly util = inject(UtilService);
  private readonly http = inject(HttpService);
  private readonly downloads = inject(DownloadService);

  protected readonly form = signal<FilterForm>({});
  protected readonly start = signal<PickerTime>('');
  protected readonly end = signal<PickerTime>('');
  protected readonly kind = computed<Kind>(() => KINDS[this.type()]);
  /**
   * Disputes need `hasExport` as well. The two patrol kinds have no `export` entry, so the result
   * is undefined for them.
   */
  protected readonly canExport = computed(() => this.kind().export && (this.type() !== 'dispute' || this.hasExport()));
  protected readonly patrolType = computed(() => Constants[this.form().patrolType ?? ''] ?? '请选择');
  protected readonly showState = computed(() => STATES[this.form().activeState ?? '']);

  protected set(fields: FilterForm): void {
    this.form.update((form) => ({ ...form, ...fields }));
  }

  protected async selectArea(): Promise<void> {
    const area = (await this.nav.modal('AreaSelectPage', { single: true })) as SchoolArea | undefined;
    // `set` keeps each field that isn't passed to it, so both fields must be given here. Otherwise
    // the id of the previous area would stay in the conditions.
    if (area) this.set(area.id ? { area, areaId: area.id } : { area: null, areaId: '' });
  }

  protected async selectEquipment(): Promise<void> {
    const equipment = await this.nav.modal('EquipmentListPage');
    if (equipment) this.set({ equipment, equipmentId: equipment.id });
  }

  protected async selectPatrolType(): Promise<void> {
    const kinds = ['AREA', 'SECURITY', 'DEVICE'] as const;
    const patrolType = await this.util.choose(
      '巡查类型',
      kinds.map((value) => ({ text: Constants[value] ?? '', value })),
    );
    if (patrolType) this.set({ patrolType });
  }

  protected async selectPatrolState(): Promise<void> {
    const states = Object.entries(STATES) as [keyof typeof STATES, string][];
    const activeState = await this.util.choose(
      '状态',
      states.map(([value, text]) => ({ text, value })),
    );
    // The entry for all states has the value '', so only undefined means that nothing was chosen.
    // A plain truth test would stop the user from going back to all states.
    if (activeState !== undefined) this.set({ activeState });
  }

  protected search(): void {
    void this.page.close(this.conditions());
  }

  protected async export(): Promise<void> {
    const file = this.kind().export;
    if (!file) return;
    const fileName = `${file.name}_${Date.now()}.xls`;
    // Built before the question, so the export uses the conditions from the moment of the tap.
    const address = this.http.getServeApi(file.base) + this.http.appendDomainToken(file.path + this.concatParams());
    if (!(await this.util.ask({ header: '确认导出？', subHeader: `${file.name}.xls`, cancel: '取消' }))) return;
    await this.downloads.exportExcel(address, fileName);
  }

  /**
   * An empty picker gives '', and spreading that adds no fields. Otherwise the day is widened to
   * its limits: with 2026-03-01 and 2026-03-31, the range runs from "2026-03-01 00:00:00" to
   * "2026-03-31 23:59:59", so the last day is included.
   */
  private conditions(): FilterForm {
    const startTimeStr = this.start().slice(0, 10);
    const endTimeStr = this.end().slice(0, 10);
    return {
      ...this.form(),
      ...(startTimeStr && { startTimeStr, startTime: `${startTimeStr} 00:00:00` }),
      ...(endTimeStr && { endTimeStr, endTime: `${endTimeStr} 23:59:59` }),
    };
  }

  /**
   * Leaves out conditions without a value and returns '' if none remain, so that the path gets no
   * lone "?". A typed plus sign is already "%2B" when the replacement runs, so only spaces are
   * affected: the name "a b+c" gives "?key=a%20b%2Bc".
   */
  private concatParams(): string {
    const { name, area, equipmentId, startTime, endTime } = this.conditions();
    const query = new URLSearchParams();
    if (name) query.set('key', name);
    if (area) query.set('areaId', area.id);
    if (startTime) query.set('start', String(fixDate(startTime)));
    if (endTime) query.set('end', String(fixDate(endTime)));
    if (equipmentId) query.set('equipmentId', equipmentId);
    // Some servers don't read "+" as a space.
    const text = query.toString().replaceAll('+', '%20');
    return text && `?${text}`;
  }
}
