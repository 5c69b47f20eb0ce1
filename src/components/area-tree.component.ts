/*
 * Loads a tree of areas, shows its upper levels as a flat list of rows, and lets the user search
 * it, open branches and tick or take areas. The rows are computed from the loaded tree, the search
 * text and the set of open ids, so handlers change only these and never the rows. Ticks go to
 * `selected`, which a parent can share by two-way binding. Whenever the tree's data changes, an
 * effect opens the branches with ticked areas and then applies the search.
 */
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  model,
  output,
  signal,
  untracked,
} from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDown, chevronUp } from 'ionicons/icons';
import { ApiService, type Reply } from '../core/api.service';
import type { AreaNode, SchoolArea } from '../core/school-area';
import { NAMELESS } from '../core/texts';
import { LoadStateComponent } from './load-state.component';
import { loaded } from './loaded';
import { SearchField } from './search-field.component';

addIcons({ chevronDown, chevronUp });

/** Levels that are shown; a tick also takes in those below. */
const LEVELS = 3;

interface Row {
  node: AreaNode;
  level: number;
}

/** The areas of the current school, to tick any number of them or to take a single one. */
@Component({
  selector: 'app-area-tree',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, LoadStateComponent, SearchField],
  template: `
    <app-search-field [text]="text()" (textChange)="filter($event)" />
    <div class="card">
      <div class="row"><strong class="grow">全部区域</strong><ng-content /></div>
      @for (row of rows(); track row.node.id) {
        <div class="row" [style.padding-inline-start.px]="16 + row.level * 24">
          <button class="open grow" [attr.aria-expanded]="opens(row) ? isOpen(row.node) : null" (click)="toggle(row)">
            {{ row.node.data.name }}
            @if (opens(row)) {
              <ion-icon [name]="isOpen(row.node) ? 'chevron-up' : 'chevron-down'" aria-hidden="true" />
            }
          </button>
          @if (single()) {
            <button class="link" [attr.aria-label]="'选择' + row.node.data.name" (click)="picked.emit(row.node.data)">
              选择
            </button>
          } @else {
            <input
              type="checkbox"
              [attr.aria-label]="row.node.data.name"
              [checked]="isChecked(row.node)"
              (change)="check(row.node)"
            />
          }
        </div>
      } @empty {
        <app-load-state [of]="tree" />
      }
    </div>
  `,
  styles: `
    .row {
      padding-block: 0;
    }
    .open {
      display: flex;
      align-items: center;
      gap: 8px;
      padding: 0;
      text-align: start;
    }
  `,
})
export class AreaTree {
  readonly single = input(false);
  /** The ticked areas, in the order in which they were ticked. */
  readonly selected = model<SchoolArea[]>([]);
  readonly picked = output<SchoolArea>();

  private readonly api = inject(ApiService);
  protected readonly tree = loaded(
    () => undefined,
    () => this.loadTree(),
  );
  protected readonly text = signal('');
  private readonly open = signal<ReadonlySet<string>>(new Set());
  /**
   * Ticks are looked up by node id, so the `data` of a node must carry the same id as the node
   * itself.
   */
  private readonly ids = computed(() => new Set(this.selected().map((area) => area.id)));

  /**
   * A search drops only top-level areas that neither match nor hide a match. Below them nothing is
   * filtered: an open branch shows all its children, matching or not.
   */
  private readonly first = computed(() => {
    const nodes = this.tree.data() ?? [];
    return this.text().trim() ? nodes.filter((node) => this.matches(node) || this.hits(node)) : nodes;
  });
  protected readonly rows = computed(() => this.below(this.first(), 0));

  constructor() {
    effect(() => {
      const nodes = this.tree.data() ?? [];
      // Untracked, so that only new tree data starts this. `setOpen` reads and replaces the open
      // set, which would otherwise trigger the effect again without end, and each tick would
      // reopen branches that the user has closed.
      untracked(() => {
        const branches = [...nodes, ...nodes.flatMap(({ children }) => children)];
        const chosen = branches.filter((branch) => this.hides(branch, (node) => this.isChecked(node)));
        this.setOpen(chosen, true);
        // Comes last, because an active search closes branches without a match, even those just
        // opened for a tick.
        this.filter(this.text());
      });
    });
  }

  private async loadTree(): Promise<Reply<AreaNode[]>> {
    const reply = await this.api.module<AreaNode | undefined>('danger_url', '/v1/area/tree');
    // The root itself isn't shown, only its children. A successful reply without data gives an
    // empty list and not an error.
    return reply.ok ? { ok: true, data: (reply.data?.children ?? []).map(whole) } : reply;
  }

  protected isChecked(node: AreaNode): boolean {
    return this.ids().has(node.id);
  }

  protected isOpen(node: AreaNode): boolean {
    return this.open().has(node.id);
  }

  protected opens({ node, level }: Row): boolean {
    // With three levels, rows of level 0 and 1 can open. A row of level 2 can't, even if its area
    // has children.
    return node.children.length > 0 && level < LEVELS - 1;
  }

  protected toggle(row: Row): void {
    if (this.opens(row)) this.setOpen([row.node], !this.isOpen(row.node));
  }

  /** A tick takes the two levels below with it, and leaves all above as they are. */
  protected check(node: AreaNode): void {
    // Also reaches levels that aren't shown: for a row of level 2, the branch includes levels 3
    // and 4.
    const branch = [node, ...node.children.flatMap((child) => [child, ...child.children])];
    if (this.isChecked(node)) {
      const gone = new Set(branch.map(({ id }) => id));
      this.selected.update((areas) => areas.filter((area) => !gone.has(area.id)));
    } else {
      // Leaves out what is ticked already, which avoids duplicates and keeps the order. If B below
      // A is ticked, ticking A appends A and its other areas after B.
      const added = branch.filter((one) => !this.isChecked(one)).map(({ data }) => data);
      this.selected.update((areas) => [...areas, ...added]);
    }
  }

  /** Opens what hides a match, and closes what a search leaves without one. */
  protected filter(text: string): void {
    // Must be set before the rest, since `matches` reads the text from the signal. An empty search
    // returns early and leaves the branches as they are.
    this.text.set(text);
    if (!text.trim()) return;
    // Branches that match by themselves are left alone, and so are the children of a matching
    // top-level area. The others are all closed first, then those with a match below are opened.
    const judged = (this.tree.data() ?? [])
      .filter((node) => !this.matches(node))
      .flatMap((node) => [node, ...node.children.filter((child) => !this.matches(child))])
      .filter((node) => node.children.length);
    this.setOpen(judged, false);
    this.setOpen(
      judged.filter((node) => this.hits(node)),
      true,
    );
  }

  private matches(node: AreaNode): boolean {
    return node.data.name.toLowerCase().includes(this.text().toLowerCase());
  }

  private hits(node: AreaNode): boolean {
    return this.hides(node, (one) => this.matches(one));
  }

  /** Whether it is so for some area in the two levels below. */
  private hides({ children }: AreaNode, isSo: (node: AreaNode) => boolean): boolean {
    return children.some((child) => isSo(child) || child.children.some(isSo));
  }

  private setOpen(nodes: AreaNode[], open: boolean): void {
    // Works on a copy, as a signal notices only a new set. Closing a branch keeps the ids of open
    // branches inside it, so they are open again when it is reopened.
    const ids = new Set(this.open());
    nodes.forEach(({ id }) => (open ? ids.add(id) : ids.delete(id)));
    this.open.set(ids);
  }

  /**
   * Lists the tree depth first, each area directly followed by its visible descendants. A closed
   * one adds just its own row.
   */
  private below(nodes: AreaNode[], level: number): Row[] {
    return nodes.flatMap((node) => {
      const row = { node, level };
      return [row, ...(this.opens(row) && this.isOpen(node) ? this.below(node.children, level + 1) : [])];
    });
  }
}

/** A server may leave out a name, and the children of a leaf. */
function whole({ id, data, children = [] }: AreaNode): AreaNode {
  // Fills the gaps at every depth, so that other methods can use `name` and `children` without
  // checks. An empty name is replaced too.
  return { id, data: { ...data, name: data.name || NAMELESS }, children: children.map(whole) };
}
