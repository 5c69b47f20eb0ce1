/*
 * Lets the user edit a draft of the list's filter and either hand it back or export the reports
 * that match it. Fields change the draft through `set`, and only the area needs a second update
 * for its name. Nothing reaches the opener until `submit` closes the page with the draft as its
 * result. The export works on the same draft without applying it to the list or closing the sheet.
 */
import { ChangeDetectionStrategy, Component, inject, input, linkedSignal } from '@angular/core';
import { DateField } from '../../components/fields/date-field.component';
import { UtilService } from '../../core/dialogs/util.service';
import { DownloadService } from '../../core/files/download.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import type { Place } from '../../core/school/equipment.service';
import { REPORT_SOURCE, labelOf } from '../../core/texts/code-tables';
import { BullyingService, type BullyingFilter } from './bullying.service';

/**
 * The filter carries only the id of an area, while the button shows the name from `area`. Both
 * must change together, or the sheet would show one area and search another.
 */
export interface Search {
  filter: BullyingFilter;
  /** The area with the id `filter.regionId`. */
  area?: Place;
}

/**
 * Shared by whoever starts without a filter, so it must not be changed in place.
 */
export const NO_SEARCH: Search = {
  filter: { description: '', startTime: '', endTime: '', regionId: '', reportSource: '' },
};

/** The sheet for filtering the report list and for exporting the matching reports. */
@Component({
  selector: 'app-bullying-search-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DateField],
  template: `
    <label class="row">
      <span class="name">关键字:</span>
      <input
        type="text"
        maxlength="30"
        placeholder="请输入关键字"
        [value]="search().filter.description"
        (input)="set({ description: $any($event.target).value })"
      />
    </label>
    <div class="row">
      <span class="name">上报时间:</span>
      <app-date-field
        class="value"
        placeholder="开始时间"
        [value]="search().filter.startTime"
        (valueChange)="set({ startTime: $event.slice(0, 10) })"
      />
      <span aria-hidden="true">-</span>
      <app-date-field
        placeholder="结束时间"
        [value]="search().filter.endTime"
        (valueChange)="set({ endTime: $event.slice(0, 10) })"
      />
    </div>
    <button class="row opens" (click)="selectArea()">
      <span class="name">上报区域:</span>
      <span class="value" [class.soft]="!search().area">{{ search().area?.name ?? '请选择区域' }}</span>
    </button>
    <button class="row opens" (click)="selectSource()">
      <span class="name">上报来源:</span>
      <span class="value" [class.soft]="!search().filter.reportSource">{{ source() || '请选择上报来源' }}</span>
    </button>
    <footer>
      @if (canExport()) {
        <button class="second" (click)="export()">导出Excel</button>
      }
      <button class="main" (click)="submit()">搜索</button>
    </footer>
  `,
  styleUrl: '../../components/filters/sheet.css',
})
export class BullyingSearchPage {
  readonly page = inject<Page<Search>>(Page);
  /** The current filter of the list. */
  readonly data = input<Search>();
  readonly canExport = input(false);

  private readonly downloads = inject(DownloadService);
  private readonly nav = inject(NavService);
  private readonly reports = inject(BullyingService);
  private readonly util = inject(UtilService);

  /**
   * A writable draft that starts from `data` and is reset when `data` changes. Edits stay in this
   * sheet, so leaving it without `submit` loses them.
   */
  protected readonly search = linkedSignal(() => this.data() ?? NO_SEARCH);
  protected readonly source = () => labelOf(REPORT_SOURCE, this.search().filter.reportSource);

  /**
   * Builds new objects instead of writing into the old ones, because the draft starts as the very
   * object from `data` or as `NO_SEARCH`. The area is carried over as it is, so a caller that
   * changes `regionId` must replace the area too.
   */
  protected set(conditions: Partial<BullyingFilter>): void {
    this.search.update(({ filter, area }) => ({ filter: { ...filter, ...conditions }, area }));
  }

  protected async selectArea(): Promise<void> {
    const { area } = this.search();
    const chosen = await this.nav.modal('AreaSelectPage', { area: area ? [area] : [], single: true });
    // Without a choice, the earlier area stays. The filter has room for one id, so a list of areas
    // is ignored.
    if (!chosen || Array.isArray(chosen)) return;
    // A place without an id clears the condition: `regionId` becomes empty and the area undefined,
    // which brings back the placeholder on the button.
    this.set({ regionId: chosen.id ?? '' });
    this.search.update(({ filter }) => ({
      filter,
      area: chosen.id ? { id: chosen.id, name: chosen.name } : undefined,
    }));
  }

  protected async selectSource(): Promise<void> {
    const sources = REPORT_SOURCE.map(({ label, value }) => ({ text: label, value: value ?? '' }));
    const reportSource = await this.util.choose('上报来源', sources);
    if (reportSource) this.set({ reportSource });
  }

  protected submit(): void {
    const { startTime, endTime } = this.search().filter;
    // The days are compared as text. This matches their order in time only as long as both keep
    // the same fixed-width form with the year first, cut to ten characters by the fields. Equal
    // days pass, and a range with one open end isn't checked.
    if (startTime && endTime && startTime > endTime) this.util.presentToast('上报开始时间不能大于结束时间');
    // A new object reloads the list, even with the same conditions.
    else void this.page.close({ ...this.search() });
  }

  protected async export(): Promise<void> {
    const url = this.reports.exportUrl(this.search().filter);
    await this.downloads.offerExcel('导出欺凌上报数据为Excel文档', '欺凌上报记录', url);
  }
}
