/*
 * Lists the resources of the library, filtered by stage, category and search text. The two choices
 * are kept in one signal and the text in another, and search combines them into the query from
 * which the list loads its pages. The choices offered in a panel come from groups that load
 * separately, each behind its own permission. Choosing one stores it, closes the panel and begins
 * a new search.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, signal } from '@angular/core';
import { FilterBar } from '../../components/filters/filter-bar.component';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { SearchField, searchFor } from '../../components/lists/search-field.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import type { Reply } from '../../core/requests/api.service';
import { NAMELESS, sameId } from '../../core/texts/texts';
import { AppIcon } from '../../directives/app-icon.directive';
import { RowOf } from '../../directives/row-of.directive';
import { NamedPipe } from '../../pipes/named.pipe';
import { EducationService, RESOURCE_TYPES, type Named, type Search, type StageGroup } from './education.service';

type Panel = 'stage' | 'category';

/** A stage or category. With `wholeGroup`, a group of stages. */
interface Choice extends Named {
  /**
   * Part of the identity of a choice, because a group and a single stage are searched differently
   * even if their ids are equal.
   */
  wholeGroup?: boolean;
}

/**
 * The text unset labels a filter without a choice, and all labels the entry that clears it. The
 * const assertion keeps the panel names as literal types, so that they can index chosen and
 * loadedGroups.
 */
const PANELS = [
  { panel: 'stage', unset: '教育阶段', all: '全部阶段' },
  { panel: 'category', unset: '知识分类', all: '全部分类' },
] as const;
/**
 * The empty id means no restriction. Both filters start with this choice, and filters recognises
 * it by its id alone.
 */
const ALL: Choice = { id: '' };

@Component({
  selector: 'app-library-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AppIcon, FilterBar, ListContent, LoadStateComponent, NamedPipe, PageHeader, RowOf, SearchField],
  templateUrl: './library.page.html',
  styleUrl: './library.page.css',
})
export class LibraryPage {
  private readonly education = inject(EducationService);
  private readonly profile = inject(ProfileService);
  protected readonly nav = inject(NavService);

  protected readonly typeLabels = RESOURCE_TYPES;
  protected readonly searchText = signal('');
  /**
   * Holds undefined while no panel is open. With a single signal, two panels can never be open at
   * once.
   */
  protected readonly panel = signal<Panel | undefined>(undefined);
  private readonly chosen = signal<Record<Panel, Choice>>({ stage: ALL, category: ALL });
  /**
   * The list reads search.query() and not these signals, so a changed choice or text has to go
   * through this object to reach it.
   */
  private readonly search = searchFor((): Search => {
    const { stage, category } = this.chosen();
    return { stage: stage.id, wholeGroup: !!stage.wholeGroup, category: category.id, searchText: this.searchText() };
  });

  protected readonly loadedGroups = {
    stage: this.loadIfPermitted('education.stage:read', () => this.education.stages()),
    category: this.loadIfPermitted('education.category:read', async () => {
      // Categories have no groups, so they are wrapped in a single one with an empty id, and both
      // panels can share the same code. A failed reply is passed on unchanged to keep its message.
      const reply = await this.education.categories();
      return reply.ok ? { ok: true, data: [{ id: '', children: reply.data }] } : reply;
    }),
  };
  /**
   * A filter counts as set by its id, not by its name. A choice without a name is therefore still
   * shown as set, labelled with NAMELESS.
   */
  protected readonly filters = computed(() =>
    PANELS.map(({ panel, unset }) => {
      const { id, name } = this.chosen()[panel];
      return { panel, label: id === '' ? unset : name || NAMELESS, isSet: id !== '' };
    }),
  );
  /**
   * The choice that clears the filter always comes first in an open panel, even while the groups
   * are still loading or could not be loaded.
   */
  protected readonly openGroups = computed(() => {
    const open = PANELS.find(({ panel }) => panel === this.panel());
    if (!open) return [];
    const groups = this.loadedGroups[open.panel].data() ?? [];
    return [{ name: '', choices: [{ ...ALL, name: open.all }] }, ...groups.map(toChoices)];
  });

  /**
   * The permission is part of the query. Without it the loader returns no data and sends no
   * request.
   */
  protected readonly list = pagedList(
    () => ({ allowed: this.profile.checkPermission('education:read'), search: this.search.query() }),
    async ({ allowed, search }, page) => (allowed ? this.education.resources(search, page) : { ok: true, data: null }),
    1,
  );

  constructor() {
    const util = inject(UtilService);
    closeWhenRefused(this.list);
    preloadPages(() => ['LegalEducationDetailPage']);
    // Each panel gets an effect of its own, so a new message from one load does not show the
    // message of the other again.
    for (const { message } of Object.values(this.loadedGroups)) effect(() => util.presentToast(message()));
  }

  /**
   * Compares by value, because openGroups creates new choice objects each time it is computed. The
   * negations treat a missing wholeGroup like false. A group with id 3 and a stage with id 3
   * remain different choices.
   */
  protected isChosen(panel: Panel, { id, wholeGroup }: Choice): boolean {
    const chosen = this.chosen()[panel];
    return sameId(id, chosen.id) && !wholeGroup === !chosen.wholeGroup;
  }

  protected choose(panel: Panel, choice: Choice): void {
    this.chosen.update((chosen) => ({ ...chosen, [panel]: choice }));
    this.startSearch();
  }

  protected startSearch(): void {
    this.panel.set(undefined);
    this.search.begin();
  }

  /**
   * Without the permission the result is a successful empty list. The panel then offers only the
   * choice for everything, and load is not called.
   */
  private loadIfPermitted(permission: string, load: () => Promise<Reply<StageGroup[]>>) {
    return loaded(
      () => this.profile.checkPermission(permission),
      async (allowed): Promise<Reply<StageGroup[]>> => (allowed ? load() : { ok: true, data: [] }),
    );
  }
}

/**
 * Returns the choices of a group: first the whole group, then its children. The group that holds all categories (id "")
 * needs no choice for the whole group, because `openGroups` begins with `ALL`.
 */
function toChoices({ id, name, children = [] }: StageGroup): { name?: string; choices: Choice[] } {
  // A group with id 7 and the children 8 and 9 gives the choices 7 as a whole group, 8 and 9. A
  // group without children gives just itself.
  return { name, choices: id === '' ? children : [{ id, name, wholeGroup: true }, ...children] };
}
