/*
 * Shows the areas as a searchable tree and reports the choice in one of two ways. With `single`, a
 * tap emits `picked` and leaves `selected` alone; otherwise checkboxes update `selected`, from
 * which the ticks are derived again. The tree is loaded once through `AreasService`, and the
 * search text filters it.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, model, output, signal } from '@angular/core';
import { AreasService } from '../../core/school/areas.service';
import type { AreaNode, SchoolArea } from '../../core/school/school-area';
import { RowOf } from '../../directives/row-of.directive';
import { SearchField } from '../lists/search-field.component';
import { Tree, matchingNodes } from '../lists/tree.component';
import { LoadStateComponent } from '../page/load-state.component';
import { loaded } from '../page/loaded';

/** A tree of the school's areas with a search field, to choose several areas or a `single` one. */
@Component({
  selector: 'app-area-tree',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LoadStateComponent, RowOf, SearchField, Tree],
  template: `
    <app-search-field [(text)]="text" />
    <div class="card">
      <div class="row"><strong class="grow">全部区域</strong><ng-content /></div>
      @if (rows().length) {
        <app-tree [text]="text()" [initiallyVisible]="isChecked">
          <ng-template [rowOf]="{ rows }" let-node>
            @if (single()) {
              <button class="link" [attr.aria-label]="'选择' + node.data.name" (click)="picked.emit(node.data)">
                选择
              </button>
            } @else {
              <input
                type="checkbox"
                [attr.aria-label]="node.data.name"
                [checked]="isChecked(node)"
                (change)="toggle(node)"
              />
            }
          </ng-template>
        </app-tree>
      } @else {
        <app-load-state [of]="tree" />
      }
    </div>
  `,
})
export class AreaTree {
  readonly single = input(false);
  readonly selected = model<SchoolArea[]>([]);
  readonly picked = output<SchoolArea>();

  private readonly areas = inject(AreasService);
  protected readonly tree = loaded(
    () => undefined,
    () => this.areas.tree(),
  );
  protected readonly text = signal('');
  /**
   * Chooses between the tree and the load state: it is empty before the data arrives and also when
   * no area matches the text.
   */
  protected readonly rows = computed(() => matchingNodes(this.tree.data() ?? [], this.text()));
  private readonly ids = computed(() => new Set(this.selected().map(({ id }) => `${id}`)));

  /**
   * An arrow function, because the template also hands it to `app-tree` as a value, where a method
   * would lose `this`. Ids are compared as strings, so 5 and "5" are the same area.
   */
  protected readonly isChecked = ({ id }: AreaNode) => this.ids().has(`${id}`);

  /** Ticks or unticks an area and the two levels below. Areas above stay unchanged. */
  protected toggle(node: AreaNode): void {
    // For A > B > C > D, a tap on A covers A, B and C; D keeps its state.
    const branch = [node, ...node.children.flatMap((child) => [child, ...child.children])];
    if (this.isChecked(node)) {
      const gone = new Set(branch.map(({ id }) => `${id}`));
      this.selected.update((areas) => areas.filter(({ id }) => !gone.has(`${id}`)));
    } else {
      // Skips areas that are already ticked, so none is added twice: with B ticked, a tap on A
      // adds only A and C.
      const added = branch.filter((one) => !this.isChecked(one)).map(({ data }) => data);
      this.selected.update((areas) => [...areas, ...added]);
    }
  }
}
