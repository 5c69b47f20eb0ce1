/*
 * Lets the user narrow a school search by area, nature and stage, and writes the result back to
 * the bound `filter` model. Picks of areas and stages first collect in `draft`; `choice` lays them
 * over the confirmed filter, and `columns` derives the area lists from `choice`. The labels in
 * `filters` don't read the draft, so they stay as they are until `apply` merges the changes,
 * stores them and closes the panel. An effect loads the areas below the current picks while the
 * area panel is open.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, model, signal, untracked } from '@angular/core';
import { FilterBar } from '../../../components/filters/filter-bar.component';
import { sameId } from '../../../core/texts/texts';
import { AreaScope } from './area-scope';
import { NATURES, STAGES, storeFilter, type AdminArea, type SchoolFilter } from './school-filter';

type Panel = 'areas' | 'nature' | 'stages';

interface Column {
  /**
   * Index into `SchoolFilter.areas`: 0 for cities, 1 for districts, 2 for streets.
   */
  level: number;
  above?: AdminArea;
  areas: readonly AdminArea[];
  chosen: readonly AdminArea[];
}

const SEVERAL = '多选';

@Component({
  selector: 'app-school-filter',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FilterBar],
  templateUrl: './school-filter.component.html',
  styleUrl: './school-filter.component.css',
  providers: [AreaScope],
})
export class SchoolFilterBar {
  readonly filter = model.required<SchoolFilter>();

  private readonly scope = inject(AreaScope);
  protected readonly natures = NATURES;
  protected readonly stages = STAGES;
  protected readonly openPanel = signal<Panel | undefined>(undefined);
  /** Changes in the open panel that the user hasn't confirmed yet. */
  private readonly draft = signal<Partial<SchoolFilter>>({});

  /** The filter with the unconfirmed changes. A user's only city is always selected. */
  protected readonly choice = computed(() => {
    const choice = { ...this.filter(), ...this.draft() };
    const city = this.scope.onlyCity();
    return city && !choice.areas[0]?.length ? { ...choice, areas: [[city], [], []] } : choice;
  });
  /** Columns for cities, districts and streets. A user's only city needs no column. */
  protected readonly columns = computed(() => {
    const chosen = this.choice().areas;
    const [city, district] = chosen.map((areas) => areas[0]);
    const columns: Column[] = [];
    if (!this.scope.onlyCity()) columns.push({ level: 0, areas: this.scope.cities(), chosen: chosen[0] ?? [] });
    if (city) columns.push({ level: 1, above: city, areas: this.scope.areasBelow(city.id), chosen: chosen[1] ?? [] });
    if (district)
      columns.push({ level: 2, above: district, areas: this.scope.areasBelow(district.id), chosen: chosen[2] ?? [] });
    return columns;
  });

  protected readonly filters = computed(() => {
    const { areas, nature, stages } = this.filter();
    // Takes the deepest level with a selection: [[city], [district], []] gives the district's name
    // as the label, and two streets give "多选".
    const selectedAreas = areas.findLast((level) => level.length) ?? [];
    const city = this.scope.onlyCity();
    const area = selectedAreas.length > 1 ? SEVERAL : (selectedAreas[0] ?? city)?.name;
    const stage = stages.length > 1 ? SEVERAL : STAGES.find(({ id }) => sameId(id, stages[0]))?.name;
    const natureName = nature === '0' ? undefined : NATURES.find(({ id }) => sameId(id, nature))?.name;
    return [
      { panel: 'areas', label: area ?? '全部区域', isSet: !!area },
      { panel: 'nature', label: natureName ?? '办学性质', isSet: !!natureName },
      { panel: 'stages', label: stage ?? '教育阶段', isSet: !!stage },
    ] as const;
  });

  constructor() {
    void this.scope.load();
    effect(() => {
      if (this.openPanel() !== 'areas') return;
      const parents = this.choice().areas.slice(0, 2).flat();
      // Signals read inside `loadAreasBelow` must not become dependencies of this effect, or a
      // load that changes them could start it again.
      untracked(() => parents.forEach((area) => void this.scope.loadAreasBelow(area)));
    });
  }

  protected show(panel?: Panel): void {
    this.draft.set({});
    this.openPanel.set(panel);
    if (panel === 'areas') void this.scope.load();
  }

  /** Selects an area and clears the levels below. Several streets can be selected. */
  protected pickArea({ level, areas, chosen }: Column, area?: AdminArea): void {
    // No area clears the level, a city or district replaces the old one, and a street is toggled:
    // with S1 and S2 chosen, a tap on S2 leaves S1.
    const picked = !area ? [] : level < 2 ? [area] : areas.filter(toggled(chosen, area));
    const above = this.choice().areas.slice(0, level);
    // Yields exactly three levels: district D under city C gives [[C], [D], [], []], cut to [[C],
    // [D], []].
    this.draft.set({ areas: [...above, picked, [], []].slice(0, 3) });
  }

  protected isChosen({ chosen }: Column, area: AdminArea): boolean {
    return chosen.some(({ id }) => sameId(id, area.id));
  }

  protected pickStage(id?: string): void {
    const { stages } = this.choice();
    // The list gets shorter only if `id` was selected: from ['2', '3'], a tap on '3' gives ['2'],
    // and a tap on '4' gives ['2', '3', '4'].
    const others = stages.filter((one) => !sameId(one, id));
    this.draft.set({ stages: id === undefined ? [] : others.length < stages.length ? others : [...stages, id] });
  }

  protected resetAreas(): void {
    this.draft.set({ areas: [[], [], []] });
  }

  protected apply(changed: Partial<SchoolFilter>): void {
    this.filter.update((filter) => ({ ...filter, ...changed }));
    storeFilter(this.filter());
    this.show();
  }

  protected confirm(): void {
    const { areas, stages } = this.draft();
    // Passes on only the keys that the draft holds. Areas come from `choice`, so after a reset a
    // user's only city is still stored.
    this.apply({ ...(areas && { areas: this.choice().areas }), ...(stages && { stages }) });
  }
}

/** Returns a condition for `Array.filter`: whether an area is selected after a tap on `tapped`. */
function toggled(chosen: readonly AdminArea[], tapped: AdminArea): (area: AdminArea) => boolean {
  // The `!==` works as an exclusive or: the tapped area flips its state, and the others keep
  // theirs.
  return ({ id }) => chosen.some((one) => sameId(one.id, id)) !== sameId(id, tapped.id);
}
