/*
 * Holds the state of a page about one system: its counts, its devices and the result of a search
 * among them. The opener names the branch and the system, and can hand over counts that it has
 * already requested; otherwise the page requests them itself. The full list in `all` and the
 * search result in `found` are separate loads, so a search leaves the full list intact for the
 * pages that `openList` opens.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input, signal, viewChild } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { SearchField } from '../../components/lists/search-field.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded, type Loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Tabs } from '../../components/page/tabs.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { CountColumns } from './count-columns.component';
import { CountTable } from './count-table.component';
import { Places } from './places.component';
import { toValue, type MaybeSignal, type SchoolFigures } from './school-figures';
import { StandardFooter } from './standard-footer.component';
import type { Counts, Device } from './things';
import { branchOf, pageName, type Column } from './things-branches';
import { ThingsService } from './things.service';

const TABS = [{ label: '安装情况' }, { label: '设备统计' }];

/** The devices of a system, such as fire equipment or video surveillance, by place and by condition. */
@Component({
  selector: 'app-status-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    CountColumns,
    CountTable,
    IonContent,
    LoadStateComponent,
    PageHeader,
    Places,
    SearchField,
    StandardFooter,
    Tabs,
  ],
  templateUrl: './status.page.html',
  styles: `
    app-count-columns {
      padding-block: 12px;
    }
    app-count-columns + app-load-state {
      padding-block: 0 var(--edge);
    }
  `,
})
export class StatusPage {
  /**
   * The opener passes `equipment` or `technical`, and the transform turns it into the `Branch`
   * object that supplies URLs and page names.
   */
  readonly branch = input.required({ transform: branchOf });
  /** The id of the system. */
  readonly id = input.required<string>();
  readonly name = input('');
  /** The counts, if the opener has already requested them. */
  readonly loadedCounts = input<Loaded<Counts | undefined>>();
  readonly figures = input<MaybeSignal<SchoolFigures>>({});

  private readonly nav = inject(NavService);
  private readonly things = inject(ThingsService);
  private readonly content = viewChild.required(IonContent);

  protected readonly tabs = TABS;
  protected readonly tab = signal(TABS[0]!);
  protected readonly text = signal('');
  /** An object, so that submitting the same text again repeats the search. */
  private readonly search = signal<{ text: string } | undefined>(undefined);

  /**
   * With counts from the opener, the source is false and the loader answers undefined without a
   * request. Otherwise it is the id, such as `FIRE`, and the counts of that system are requested.
   */
  private readonly ownCounts = loaded(
    () => !this.loadedCounts() && this.id(),
    async (id) => (id ? this.things.counts(this.branch(), id) : { ok: true, data: undefined }),
  );
  protected readonly counts = computed(() => this.loadedCounts() ?? this.ownCounts);
  protected readonly all = loaded(this.id, (id) => this.things.devices(this.branch(), id));
  private readonly found = loaded(this.search, async (search) =>
    search ? this.things.devices(this.branch(), this.id(), search.text) : { ok: true, data: [] },
  );
  /**
   * Also empty as long as `all` has no data, which is why `openList` passes `all` along with this
   * list.
   */
  protected readonly devices = computed(() => this.all.data() ?? []);
  /**
   * Switches from `all` to `found` at the first search. `search` is not set back to undefined
   * afterwards, so submitting an empty text still shows a search result, not `all`.
   */
  protected readonly installed = computed(() => (this.search() ? this.found : this.all));

  /**
   * The strict comparison keeps missing figures from counting as below standard: without
   * `equipment`, the left side is undefined. The figures only matter for `SECURITY`, so `FIRE`
   * gives false even if `met` is false.
   */
  protected readonly belowStandard = computed(
    () => this.id() === 'SECURITY' && toValue(this.figures()).equipment?.met === false,
  );

  constructor() {
    [this.all, this.ownCounts, this.found].forEach(closeWhenRefused);
    // Passed as a function because the required input `branch` has no value yet while the
    // constructor runs, and reading it then would throw.
    preloadPages(() => [pageName(this.branch(), 'Device'), pageName(this.branch(), 'Problem')]);
    effect(() => {
      // Read only to make the effect depend on the tab. Without this line, a change of tab would
      // not scroll the content back to the top.
      this.tab();
      void this.content().scrollToTop();
    });
  }

  protected openDevice(device: Device): void {
    void this.nav.push(pageName(this.branch(), 'Device'), { device });
  }

  /**
   * `condition` must be a column whose `page` is `Problem` or `Scrap`, since the cast checks
   * nothing at run time. The list is passed as a signal, not as its current value, so the opened
   * page also sees devices that arrive later.
   */
  protected openList(condition: Column): void {
    void this.nav.push(pageName(this.branch(), condition.page as 'Problem' | 'Scrap'), {
      list: this.devices,
      state: this.all,
    });
  }

  protected openStandard(): void {
    void this.nav.push('PrecautionEquipmentQualificationPage', { figures: this.figures() });
  }

  protected find(text: string): void {
    this.search.set({ text });
  }
}
