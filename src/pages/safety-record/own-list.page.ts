/*
 * Lists the signed-in user's records of one kind, with tabs for their states, a search header and
 * a mode for deleting several at once. The search supplies the query for the paged list, and its
 * loader adds the chosen state to each request. Ticks are kept as a set of ids apart from the
 * rows, and the footer's count, the "all" box and the deletion work from the ticked ids that are
 * also listed. After a deletion the rows are dropped locally, while changes announced under
 * `SAFETY_RECORD` reload the list.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { closeWhenRefused } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Tabs } from '../../components/page/tabs.component';
import { UtilService } from '../../core/dialogs/util.service';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import { whenChanged } from '../../core/requests/record-changes';
import { RowOf } from '../../directives/row-of.directive';
import { kindOf } from './kinds';
import { ROW_HEIGHT, SafetyRow } from './record-row.component';
import { SAFETY_RECORD } from './safety-kind';
import { SafetyRecordService, type Id, type SafetyRecord } from './safety-record.service';
import { SafetySearch, createSearch } from './search.component';
import { STATES, type State } from './states';

/** The user's own records in all states. Several can be deleted together. */
@Component({
  selector: 'app-safety-own-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonFooter, ListContent, PageHeader, RowOf, SafetyRow, SafetySearch, Tabs],
  template: `
    <ion-header [heading]="kind().texts.own">
      <button class="link" (click)="editing.set(!editing())">{{ editing() ? '完成' : '编辑' }}</button>
      <div below>
        <app-safety-search [of]="search" [hasTypes]="!!kind().typesPath" />
        <app-tabs
          [tabs]="states"
          [chosen]="state()"
          (chosenChange)="chooseState($event)"
          (reselected)="search.begin()"
        />
      </div>
    </ion-header>
    <ion-content list [rowHeight]="rowHeight" empty="没有数据">
      <ng-template [rowOf]="list" let-record>
        <div>
          @if (editing()) {
            <label>
              <input
                type="checkbox"
                [attr.aria-label]="'选择' + (record[kind().titleKey] ?? '')"
                [checked]="tickedIds().has(record.id)"
                (change)="setTicked([record], !tickedIds().has(record.id))"
              />
            </label>
          }
          <app-safety-row
            [kind]="kind()"
            [record]="record"
            [searchText]="search.highlighted()"
            (opened)="open(record)"
          />
        </div>
      </ng-template>
    </ion-content>
    @if (editing()) {
      <ion-footer class="actions">
        <label>
          <input
            type="checkbox"
            [disabled]="!list.rows().length"
            [checked]="allTicked()"
            (change)="setTicked(list.rows(), !allTicked())"
          />
          全选
        </label>
        <button class="second" (click)="setTicked(list.rows(), false)">
          取消已选 ({{ listedTickedIds().length }})
        </button>
        <button class="main danger" [disabled]="removal.busy()" (click)="remove()">删除</button>
      </ion-footer>
    }
  `,
  styles: `
    ion-content div {
      display: flex;
    }
    label {
      display: flex;
      flex: none;
      align-items: center;
      gap: 8px;
    }
    ion-content label {
      padding: 10px 0 0 var(--edge);
    }
  `,
})
export class SafetyOwnListPage {
  /**
   * The page receives a kind's name, such as 'work', and `kindOf` turns it into the object with
   * texts, paths and permissions.
   */
  readonly kind = input.required({ transform: kindOf });

  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly records = inject(SafetyRecordService);
  private readonly util = inject(UtilService);

  protected readonly rowHeight = ROW_HEIGHT;
  protected readonly states = STATES;
  /**
   * Starts with the entry for all states, which is first in `STATES`.
   */
  protected readonly state = signal(STATES[0]!);
  protected readonly search = createSearch(this.kind);
  /**
   * The service leaves the state out of requests until a first search has begun, so the initial
   * list shows records in all states.
   */
  protected readonly list = pagedList(
    this.search.query,
    (query, page) => this.records.list(this.kind(), query, page, this.state()),
    1,
  );

  /**
   * Leaving the editing mode hides the boxes but keeps the ticks, which are there again when
   * editing resumes.
   */
  protected readonly editing = signal(false);
  /** A new search clears the selection. */
  protected readonly tickedIds = linkedSignal<unknown, ReadonlySet<Id>>({
    source: this.search.searches,
    // Must return a new set each time, because `setTicked` treats the current one as immutable.
    computation: () => new Set(),
  });
  /**
   * Ticked ids can outlive their rows, for example after a reload. With 3 and 5 ticked and rows 5
   * and 8 listed, this gives only 5, so the user never deletes a record that the list doesn't
   * contain.
   */
  protected readonly listedTickedIds = computed(() => {
    const tickedIds = this.tickedIds();
    return this.list.rows().flatMap(({ id }) => (tickedIds.has(id) ? id : []));
  });
  /**
   * Without the check for `length > 0`, an empty list would count as fully ticked, since 0 equals
   * 0.
   */
  protected readonly allTicked = computed(() => {
    const { length } = this.listedTickedIds();
    return length > 0 && length === this.list.rows().length;
  });

  /**
   * `remove` describes how to send the request and how to find out its result after a lost reply;
   * `action` runs that description.
   */
  protected readonly removal = action((ids: readonly Id[]) => this.records.remove(this.kind(), ids), {
    cover: null,
    changes: SAFETY_RECORD,
    // `ids` are those passed to `run`, so the dropped rows match the request even if the ticks
    // have changed meanwhile.
    done: (_, ids) => {
      this.util.presentToast('删除成功');
      this.list.drop(({ id }) => ids.includes(id));
    },
    // A refusal gets a fixed text; other failures show the message that comes with them.
    failed: ({ refused, message }) => this.util.presentToast(refused ? '删除失败，请重试' : message),
  });

  constructor() {
    closeWhenRefused(this.list);
    // Passed as a function because a required input can't be read yet while the constructor runs;
    // doing so would throw.
    preloadPages(() => [`${this.kind().page}DetailPage`]);
    whenChanged(
      () => SAFETY_RECORD,
      ({ isNew }) => void this.list.reload(!isNew),
    );
  }

  /**
   * Checks the permission first, then the selection, and only then asks. The ids are read before
   * the question, so exactly the number shown in it is deleted. The service's `remove` reads the
   * first id, so an empty selection must not get past the check.
   */
  protected async remove(): Promise<void> {
    const ids = this.listedTickedIds();
    if (!this.profile.checkPermission(`${this.kind().right}:delete`))
      return this.util.presentToast('您没有权限删除记录');
    if (!ids.length) return this.util.ionAlert('请选择要删除的数据');
    const question = { header: `删除记录（${ids.length}）`, subHeader: '确定要删除所选的记录' };
    if (await this.util.ask({ ...question, cancel: '取消', ok: '确认' })) await this.removal.run(ids);
  }

  /**
   * The state must be set before the search begins, so that the requests of this search carry it.
   * Beginning a search is also what makes the service send a state at all, and it clears the
   * ticks.
   */
  protected chooseState(state: State): void {
    this.state.set(state);
    this.search.begin();
  }

  protected setTicked(records: readonly SafetyRecord[], on: boolean): void {
    // Changes a copy, because a signal compares by reference and wouldn't notify its readers if
    // the same set were changed in place.
    const tickedIds = new Set(this.tickedIds());
    records.forEach(({ id }) => (on ? tickedIds.add(id) : tickedIds.delete(id)));
    this.tickedIds.set(tickedIds);
  }

  protected open({ id }: SafetyRecord): void {
    void this.nav.push(`${this.kind().page}DetailPage`, { id });
  }
}
