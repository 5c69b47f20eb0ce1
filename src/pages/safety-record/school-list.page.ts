/*
 * Lists a school's submitted records of one kind and leads to the pages for viewing, adding and
 * managing them. Permissions decide what the user gets: reading controls the requests, the others
 * control the buttons. The search header supplies the year, text and type, both for the paged list
 * and for the export to a sheet. Announced changes to safety records reload the list.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { closeWhenRefused } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { DownloadService } from '../../core/files/download.service';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { whenChanged } from '../../core/requests/record-changes';
import { RowOf } from '../../directives/row-of.directive';
import { kindOf } from './kinds';
import { ROW_HEIGHT, SafetyRow } from './record-row.component';
import { SAFETY_RECORD } from './safety-kind';
import { SafetyRecordService, type SafetyRecord } from './safety-record.service';
import { SafetySearch, createSearch } from './search.component';

/** The submitted records of a school, by year. */
@Component({
  selector: 'app-safety-school-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonFooter, ListContent, PageHeader, RowOf, SafetyRow, SafetySearch],
  template: `
    <ion-header [heading]="kind().texts.list">
      <app-safety-search below [of]="search" [placeholder]="kind().texts.search" [hasTypes]="!!kind().typesPath">
        @if (may('export')) {
          <button class="link export" (click)="export()">导出记录清单</button>
        }
      </app-safety-search>
    </ion-header>
    <ion-content list [rowHeight]="rowHeight" empty="没有数据">
      <ng-template [rowOf]="list" let-record>
        <app-safety-row
          [kind]="kind()"
          [record]="record"
          [searchText]="search.highlighted()"
          [timeFormat]="kind().timeFormat"
          (opened)="open(record)"
        />
      </ng-template>
    </ion-content>
    @if (may('create')) {
      <ion-footer class="actions">
        @if (may('delete')) {
          <button class="second" (click)="goTo('Mylist')">管理</button>
        }
        <button class="main" (click)="goTo('Add')">新建记录</button>
      </ion-footer>
    }
  `,
  styles: `
    .export {
      margin-inline-start: auto;
      white-space: nowrap;
    }
  `,
})
export class SafetySchoolListPage {
  /**
   * Takes a kind's name from the page's preset and holds the kind's object, on which permissions,
   * texts and page names depend.
   */
  readonly kind = input.required({ transform: kindOf });

  private readonly downloads = inject(DownloadService);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly records = inject(SafetyRecordService);

  protected readonly rowHeight = ROW_HEIGHT;
  protected readonly search = createSearch(this.kind);
  /**
   * The permission is part of the query, so the loader decides with the value that belongs to the
   * request. Without it, nothing is sent and the reply is a successful one without data, not a
   * refusal. Calling `list` without its last argument is what limits the result to submitted
   * records.
   */
  protected readonly list = pagedList(
    () => ({ query: this.search.query(), allowed: this.may('read') }),
    async ({ query, allowed }, page) =>
      allowed ? this.records.list(this.kind(), query, page) : { ok: true, data: null },
    1,
  );

  /**
   * The page names are given as a function, since the required input `kind` has no value yet while
   * the constructor runs.
   */
  constructor() {
    closeWhenRefused(this.list);
    preloadPages(() => [
      `${this.kind().page}DetailPage`,
      `${this.kind().page}AddPage`,
      `${this.kind().page}MylistPage`,
    ]);
    // Unlike the user's own list, this one reloads in the same way for new and for changed
    // records.
    whenChanged(
      () => SAFETY_RECORD,
      () => void this.list.reload(),
    );
  }

  /**
   * Joins the kind's prefix and the action: "smeeting" and "create" give "smeeting:create". In the
   * template, the button for managing records sits inside the check for creating, so it needs both
   * permissions.
   */
  protected may(action: 'read' | 'create' | 'delete' | 'export'): boolean {
    return this.profile.checkPermission(`${this.kind().right}:${action}`);
  }

  protected open({ id }: SafetyRecord): void {
    void this.nav.push(`${this.kind().page}DetailPage`, { id });
  }

  /**
   * For the kind with the page name "WorkingRecord", 'Add' leads to "WorkingRecordAddPage". The
   * name must be a key of `SAFETY_RECORD_PAGES`.
   */
  protected goTo(page: 'Add' | 'Mylist'): void {
    void this.nav.push(`${this.kind().page}${page}Page`);
  }

  /** Exports the records that match the search fields, even if the user hasn't started this search yet. */
  protected async export(): Promise<void> {
    // Read once, so that the address, the question and the file name agree on the year. `query`
    // wouldn't do here, as it holds the last search that was begun, not the current contents of
    // the fields.
    const search = this.search.entered();
    // Text and type are encoded there; the type is sent only for kinds that have types.
    const url = this.records.listSheet(this.kind(), search);
    const message = `将${search.year}年度记录列表内容\n导出为Excel文档`;
    const name = `${search.year}年度${this.kind().texts.sheet}`;
    await this.downloads.offerExcel(message, name, url);
  }
}
