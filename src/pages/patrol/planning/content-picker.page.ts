/*
 * Builds one patrol group in two steps: the user ticks contents in a tree, then picks members on a
 * second page, and the page closes with both. The patrol kind selects the entry of `CONTENTS` that
 * loads the tree, and the area and device type narrow the request. Search text and importance only
 * narrow the loaded nodes to `rows`, which the "all" checkbox and the count of remaining nodes
 * work on. Ticks live in two signals, one for contents and one for headings. Both start afresh
 * when new nodes arrive, while the members stay.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { SearchField } from '../../../components/lists/search-field.component';
import { Tree, matchingNodes } from '../../../components/lists/tree.component';
import { LoadStateComponent } from '../../../components/page/load-state.component';
import { loaded } from '../../../components/page/loaded';
import { PageHeader } from '../../../components/page/page-header.component';
import { toSelection } from '../../../components/pickers/person-picker.component';
import { UtilService } from '../../../core/dialogs/util.service';
import { NavService } from '../../../core/navigation/nav.service';
import { Page } from '../../../core/navigation/page';
import { RowOf } from '../../../directives/row-of.directive';
import type { PatrolKind } from '../patrol';
import { CONTENTS, type ContentNode } from './contents';
import { PlanningService } from './planning.service';
import type { ReleaseGroup } from './release';

/**
 * The keys go to the service as the `type` filter, and the empty key matches all devices. The
 * order here is the order of the choices in `selectType`.
 */
const DEVICE_TYPES: Record<string, string> = {
  '': '全部',
  FIRE: '消防设备',
  SECURITY: '安保器械',
  TECHNICAL: '技防设备',
  OFFICE: '日常办公类',
  MONITOR: '监控类',
  OTHER: '其他',
};

/**
 * Without `children`, the stored contents of an existing group fit this type as well as the nodes
 * of the tree, so both can stand in one selection.
 */
type Picked = Omit<ContentNode, 'children'>;

/** Page to choose what a group patrols, and then its members. */
@Component({
  selector: 'app-content-picker-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonFooter, LoadStateComponent, PageHeader, RowOf, SearchField, Tree],
  templateUrl: './content-picker.page.html',
  styles: `
    .filters {
      display: flex;
    }
    .filters button {
      flex: 1;
    }
    .remaining {
      padding: var(--gap) var(--edge) 0;
    }
    ion-footer {
      align-items: center;
    }
    .main {
      flex: none;
      width: auto;
      padding-inline: var(--edge);
    }
  `,
})
export class ContentPickerPage {
  readonly page = inject<Page<ReleaseGroup>>(Page);
  readonly patrolKind = input.required<PatrolKind>();
  /** The group to change; undefined for a new group. */
  readonly data = input<ReleaseGroup>();
  /** All groups of the plan. */
  readonly selectList = input<readonly ReleaseGroup[]>([]);

  private readonly nav = inject(NavService);
  private readonly planning = inject(PlanningService);
  private readonly util = inject(UtilService);

  protected readonly types = DEVICE_TYPES;
  protected readonly kind = computed(() => CONTENTS[this.patrolKind()]);
  protected readonly area = signal<{ id: string; name: string } | undefined>(undefined);
  protected readonly type = signal('');
  /**
   * The first function gathers all that the request depends on. `kind` and `groups` are taken out,
   * so the rest, `areaId` and `type`, is the filter. Without a chosen area, `areaId` is empty and
   * matches all areas.
   */
  protected readonly nodes = loaded(
    () => ({ kind: this.kind(), areaId: this.area()?.id ?? '', type: this.type(), groups: this.selectList() }),
    ({ kind, groups, ...filter }) => kind.load(this.planning, filter, groups),
  );

  protected readonly text = signal('');
  protected readonly important = signal(false);
  /**
   * The importance filter looks at top-level nodes only: an important subarea below an unimportant
   * area disappears with it.
   */
  protected readonly rows = computed(() => {
    const nodes = this.nodes.data() ?? [];
    return matchingNodes(this.important() ? nodes.filter(({ data }) => data.keyAreaType) : nodes, this.text());
  });

  /** Filtering the devices changes their `entries`, so it resets the selection. */
  protected readonly selected = linkedSignal<unknown, readonly Picked[]>({
    source: this.nodes.data,
    computation: () => this.data()?.areaList ?? [],
  });
  /**
   * Doesn't depend on the nodes, so a new filter resets the contents but keeps the members.
   */
  private readonly members = linkedSignal(() => this.data()?.userList ?? []);
  private readonly selectedIds = computed(() => new Set(this.selected().map(({ id }) => id)));
  /** Ids of nodes that other groups patrol. Empty for devices: their `entries` leave out what any group patrols. */
  protected readonly takenIds = computed(() => {
    // The group being changed is left out, or its own contents would count as taken. A new group
    // has no id to compare, so all groups count as others.
    const others = this.patrolKind() === 'DEVICE' ? [] : this.selectList().filter(({ id }) => id !== this.data()?.id);
    return new Set(others.flatMap(({ areaList }) => areaList.map(({ id }) => id)));
  });
  /**
   * Headings can't be patrolled, so their ticks are kept out of `selected`. Otherwise they would
   * reach the group's `areaList` and its count.
   */
  private readonly tickedHeadingIds = linkedSignal<unknown, ReadonlySet<string>>({
    source: this.nodes.data,
    computation: () => new Set(),
  });
  /**
   * The length check matters because `every` is true for an empty list, which would tick the
   * checkbox while nothing is shown.
   */
  protected readonly allChecked = computed(() => {
    return this.rows().length > 0 && this.rows().every((node) => this.isChecked(node));
  });
  /**
   * Counts direct children of the rows, not the rows themselves, and nodes of other groups count
   * as done. With headings of 3 and 2 children and one child ticked, the result is 4.
   */
  protected readonly remaining = computed(
    () =>
      this.rows()
        .flatMap(({ children }) => children)
        .filter((node) => !this.isChecked(node)).length,
  );

  protected readonly initiallyVisible = () => this.patrolKind() === 'SECURITY';

  /**
   * Nodes of other groups also appear ticked. `add` relies on this to skip them.
   */
  protected isChecked({ id, heading }: ContentNode): boolean {
    return heading ? this.tickedHeadingIds().has(id) : this.selectedIds().has(id) || this.takenIds().has(id);
  }

  /** Also updates the heading above. */
  protected toggle(node: ContentNode): void {
    // Must be read before the selection changes. For a node of another group it is false, so the
    // tap leads to `remove`, which finds nothing of that node in `selected`.
    const ticked = !this.isChecked(node);
    if (ticked) this.add(withDescendants(node));
    else this.remove(withDescendants(node));
    if (node.heading) this.markHeadings([node], ticked);
    // Looks one level up, and by identity, so `node` must be an object from `rows`. If a heading
    // has 3 children, ticking the third also ticks the heading, and unticking one of them unticks
    // it.
    const above = this.rows().find(({ heading, children }) => heading && children.includes(node));
    if (above) {
      this.markHeadings(
        [above],
        above.children.every((child) => this.isChecked(child)),
      );
    }
  }

  /**
   * Ticks all `rows` and the children of headings, but no subareas. If all `rows` are ticked, unticks them and their
   * descendants.
   */
  protected toggleAll(event: Event): void {
    const rows = this.rows();
    const ticked = !this.allChecked();
    if (ticked) {
      // Areas aren't headings, so only the areas in `rows` themselves are listed here.
      const listed = rows.flatMap((node) => (node.heading ? node.children : [node]));
      // Removing first lets `add` append everything in the order of the rows. With C and A
      // selected and the rows A, B, C, the result is A, B, C; without this step it would be C, A,
      // B.
      this.remove(listed);
      this.add(listed);
    } else this.remove(rows.flatMap(withDescendants));
    this.markHeadings(rows, ticked);
    // If all nodes belong to other groups, `allChecked` stays true, so Angular doesn't tick the checkbox again.
    (event.target as HTMLInputElement).checked = this.allChecked();
  }

  private add(nodes: ContentNode[]): void {
    // Skipping checked nodes prevents duplicates and keeps out what other groups patrol. Headings
    // are dropped here, so callers can pass whole subtrees.
    const added = nodes.filter((node) => !node.heading && !this.isChecked(node));
    this.selected.update((selected) => [...selected, ...added]);
  }

  private remove(nodes: ContentNode[]): void {
    // Compares ids, not objects, because contents taken over from `data` aren't the objects of the
    // tree.
    const removed = new Set(nodes.map(({ id }) => id));
    this.selected.update((selected) => selected.filter(({ id }) => !removed.has(id)));
  }

  private markHeadings(nodes: ContentNode[], ticked: boolean): void {
    // Other nodes are ignored, so callers can pass mixed rows. The ids are first taken out and
    // then, if ticked, put back in a new set, since a signal doesn't notice a change inside the
    // same set.
    const ids = nodes.filter(({ heading }) => heading).map(({ id }) => id);
    this.tickedHeadingIds.update(
      (headings) => new Set([...headings].filter((id) => !ids.includes(id)).concat(ticked ? ids : [])),
    );
  }

  protected async selectArea(): Promise<void> {
    const area = await this.nav.modal('AreaSelectPage', { single: true, clear: true });
    // Without a result, the filter stays as it is. An area without an id clears it.
    if (!area || Array.isArray(area)) return;
    this.area.set(area.id ? { id: area.id, name: area.name ?? '' } : undefined);
  }

  protected async selectType(): Promise<void> {
    const choices = Object.entries(DEVICE_TYPES).map(([value, text]) => ({ text, value }));
    // `??` and not `||`, because the empty string is a valid choice that means all types.
    this.type.set((await this.util.choose('', choices)) ?? this.type());
  }

  protected async selectMembers(): Promise<void> {
    // Taken before the wait, so that the group gets the same contents that the member page was
    // given.
    const selected = this.selected();
    const checkList = this.members();
    const chosen = await this.nav.modal('UserSelectPage', {
      type: this.kind().role,
      checkList,
      patrolArea: [...selected],
      patrolCount: selected.length,
    });
    if (!chosen) return;
    const { ids, names } = toSelection(chosen);
    // Stored even when empty, so that the next visit to the member page starts from the last
    // choice. With no members, this page stays open.
    this.members.set(ids.map((id, index) => ({ id, name: names[index] ?? '' })));
    if (!ids.length) return;
    // A kind of device becomes one content for each of its areas, while other nodes give one each.
    // Two kinds in 3 and 2 areas yield 5 contents, although `patrolCount` was 2.
    const areaList = selected.flatMap(({ id, data, entries }) => entries ?? [{ id, data }]);
    await this.page.close({ id: this.data()?.id ?? '', areaList, userList: this.members() });
  }
}

/**
 * The node itself comes first, then each child followed by its own descendants. A leaf returns
 * just itself.
 */
function withDescendants(node: ContentNode): ContentNode[] {
  return [node, ...node.children.flatMap(withDescendants)];
}
