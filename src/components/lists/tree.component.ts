/*
 * Shows nested nodes as one flat list of rows, so that `RowStretches` can leave out those far from
 * the screen. The nodes come from the `rowOf` directive in the content, and `openIds` records
 * which groups are unfolded. From these two, `levels` computes the visible nodes, and the template
 * takes the indentation of each row from it. Taps on a group and changes of the search text both
 * act through `openIds`, so the rows follow by themselves.
 */
import { NgTemplateOutlet } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChild,
  input,
  linkedSignal,
  untracked,
  type Signal,
} from '@angular/core';
import { RowOf } from '../../directives/row-of.directive';
import { RowStretches } from './row-stretches.component';

/**
 * Levels are 0, 1 and 2. `hasBelow` and `openIds` are written for this depth, so they must change
 * together with it.
 */
const MAX_LEVELS = 3;

/**
 * Unfolded groups are remembered by `id`, so ids must be unique in the whole tree. Rows are keyed
 * by the node object, so one object can't appear in two places.
 */
export interface TreeNode {
  id: string;
  data: { name: string };
  children: TreeNode[];
}

/**
 * An empty text matches every name, so callers check for a blank text first.
 */
const matches = ({ data }: TreeNode, text: string) => data.name.toLowerCase().includes(text.toLowerCase());
/**
 * Looks at children and grandchildren, but not at the node itself.
 */
const hasBelow = ({ children }: TreeNode, condition: (node: TreeNode) => boolean) =>
  children.some((child) => condition(child) || child.children.some(condition));
const hasMatchBelow = (node: TreeNode, text: string) => hasBelow(node, (one) => matches(one, text));

/**
 * Filters the top level only: a node that stays keeps all its children, even those that don't
 * match. A blank text keeps everything.
 */
export function matchingNodes<N extends TreeNode>(nodes: readonly N[], text: string): N[] {
  return nodes.filter((node) => !text.trim() || matches(node, text) || hasMatchBelow(node, text));
}

/**
 * A tree of groups that unfold: `<app-tree><ng-template [rowOf]="{ rows }" let-node>…</ng-template></app-tree>`. The
 * template is the control of a row, such as a checkbox. In rows that can't unfold, a tap anywhere activates the
 * control.
 */
@Component({
  selector: 'app-tree',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [NgTemplateOutlet, RowStretches],
  template: `
    <ng-template #treeRow let-node>
      @let level = levels().get(node)!;
      @let inset = 16 + level * 24;
      @if (canUnfold(node, level)) {
        <div class="row group">
          <button
            class="row unfolds"
            [style.padding-inline-start.px]="inset"
            [attr.aria-expanded]="isOpen(node)"
            (click)="toggle(node)"
          >
            {{ node.data.name }}
          </button>
          <!-- eslint-disable-next-line @angular-eslint/template/label-has-associated-control -->
          <label><ng-container *ngTemplateOutlet="control().template; context: { $implicit: node }" /></label>
        </div>
      } @else {
        <!-- eslint-disable-next-line @angular-eslint/template/label-has-associated-control -->
        <label class="row" [style.padding-inline-start.px]="inset">
          <span class="grow">{{ node.data.name }}</span>
          <ng-container *ngTemplateOutlet="control().template; context: { $implicit: node }" />
        </label>
      }
    </ng-template>
    <app-row-stretches [rows]="rows()" [height]="53" [template]="treeRow" />
  `,
  styles: `
    .row {
      padding-block: 0;
      border-top: 1px solid var(--line);
    }
    .group {
      gap: 0;
      padding: 0;
    }
    .unfolds {
      flex: 1;
      width: auto;
      padding-inline-end: 0;
      border: 0;
    }
    .unfolds::after {
      margin-inline: 0 auto;
    }
    /* A tap close to the control must not unfold the group. */
    label:not(.row) {
      display: flex;
      align-items: center;
      align-self: stretch;
      padding-inline: var(--edge);
    }
    label:empty {
      display: none;
    }
  `,
})
export class Tree<N extends TreeNode> {
  /**
   * The search text. Groups with a match inside unfold, and others fold. Groups whose own name matches stay as they
   * are, with their subgroups.
   */
  readonly text = input('');
  /** Whether the groups that contain a node are unfolded at first, so that the user sees the node. */
  readonly initiallyVisible = input<(node: N) => boolean>(() => false);
  protected readonly control = contentChild.required<RowOf<N, { rows: Signal<N[]> }>>(RowOf);
  private readonly nodes = computed(() => this.control().rowOf().rows());

  /**
   * Computed again when the nodes or the text change, starting from the previous set. Until then,
   * `toggle` can overwrite it. Since it holds ids, groups stay unfolded when a reload brings new
   * objects.
   */
  private readonly openIds = linkedSignal<{ nodes: N[]; text: string }, ReadonlySet<string>>({
    source: () => ({ nodes: this.nodes(), text: this.text() }),
    computation: ({ nodes, text }, before) => {
      const open = new Set(before?.value);
      // Runs when the first nodes arrive, and again only after the tree was empty. Otherwise,
      // groups that the user has folded would unfold with each change of the text.
      if (!before?.source.nodes.length) {
        // Without `untracked`, signals read by the callback would trigger this computation too,
        // for example whenever a selection changes.
        const condition = (node: TreeNode) => untracked(() => this.initiallyVisible()(node as N));
        // Levels 0 and 1, the only ones that can unfold.
        const branches = [...nodes, ...nodes.flatMap(({ children }) => children)];
        branches.filter((branch) => hasBelow(branch, condition)).forEach(({ id }) => open.add(id));
      }
      // Clearing the search leaves the groups as the search has set them.
      if (!text.trim()) return open;
      // With the text "north", a group "Offices" with the children "North" and "South" unfolds.
      // "South" folds unless it has a match inside, "North" stays as it is, and a top-level group
      // "North" is skipped with all its children.
      const groups = nodes
        .filter((node) => !matches(node, text))
        .flatMap((node) => [node, ...node.children.filter((child) => !matches(child, text))]);
      for (const node of groups) {
        if (hasMatchBelow(node, text)) open.add(node.id);
        else open.delete(node.id);
      }
      return open;
    },
  });
  /** The visible nodes from top to bottom, with their levels. */
  protected readonly levels = computed(() => new Map(this.visibleNodes(this.nodes(), 0)));
  /**
   * A `Map` keeps the order of insertion, which is the order on the screen.
   */
  protected readonly rows = computed(() => [...this.levels().keys()]);

  protected isOpen({ id }: TreeNode): boolean {
    return this.openIds().has(id);
  }

  protected canUnfold({ children }: N, level: number): boolean {
    // A node on level 2 gets a plain row even if it has children, which also ends the recursion in
    // `visibleNodes`.
    return children.length > 0 && level < MAX_LEVELS - 1;
  }

  protected toggle({ id }: TreeNode): void {
    this.openIds.update((before) => {
      // A new set is needed, because a signal that gets the same object back doesn't notify its
      // readers.
      const open = new Set(before);
      if (!open.delete(id)) open.add(id);
      return open;
    });
  }

  /**
   * Puts each node directly before its visible descendants. Folded groups aren't searched, so
   * their nodes have no entry in `levels`.
   */
  private visibleNodes(nodes: N[], level: number): [N, number][] {
    return nodes.flatMap((node) => [
      [node, level],
      ...(this.canUnfold(node, level) && this.isOpen(node) ? this.visibleNodes(node.children as N[], level + 1) : []),
    ]);
  }
}
