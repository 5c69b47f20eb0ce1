/*
 * Renders each device as a foldable card with a table of its storage places and their counts. The
 * first four cards are rendered at once, the others through `WhenNear` with an estimated height: 3
 * places give 100 + 53 * 3 = 259. Folding a card writes `folded` into the device object that the
 * caller passed, so that object keeps the state.
 */
import { ChangeDetectionStrategy, Component, booleanAttribute, inject, input } from '@angular/core';
import { WhenNear } from '../../components/lists/when-near.component';
import { ColouredText, colourWord } from '../../components/records/coloured-text.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { CountTable } from './count-table.component';
import type { Device, StoragePlace } from './things';
import { pageName, type Branch, type Column } from './things-branches';

/** With `opens`, a tap on a count opens its items. */
@Component({
  selector: 'app-places',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ColouredText, CountTable, WhenNear],
  template: `
    @for (device of devices(); track device) {
      <app-when-near [height]="100 + 53 * device.places.length" [renderNow]="$index < 4">
        <ng-template>
          <details class="card" [open]="!device.folded" (toggle)="device.folded = !$any($event.target).open">
            <summary class="row unfolds">
              <h2 class="grow"><app-coloured-text [pieces]="marked(device.name, highlight(), 'orange')" /></h2>
            </summary>
            <app-count-table
              heading="存放位置"
              [columns]="columns()"
              [rows]="device.places"
              [highlight]="highlight()"
              [openCounts]="opens()"
              (countOpened)="open(device, $event.row, $event.column)"
            />
          </details>
        </ng-template>
      </app-when-near>
    }
  `,
  styles: `
    h2 {
      font-size: var(--normal);
      font-weight: 600;
    }
    summary {
      list-style: none;
    }
  `,
})
export class Places {
  readonly branch = input.required<Branch>();
  readonly columns = input.required<readonly Column[]>();
  readonly devices = input.required<readonly Device[]>();
  /** A search text to highlight in the names. */
  readonly highlight = input('');
  /**
   * The bare attribute `opens` in a template counts as true.
   */
  readonly opens = input(false, { transform: booleanAttribute });

  private readonly nav = inject(NavService);
  protected readonly marked = colourWord;

  constructor() {
    // A function, because the inputs can't be read yet in the constructor. One name is enough: in
    // `PRECAUTION_PAGES`, the detail pages for devices, problems and scrap share one import.
    preloadPages(() => (this.opens() ? [pageName(this.branch(), 'DeviceDetail')] : []));
  }

  /**
   * The column must have a `page`, as it forms the name of the page to open: `Device` leads to
   * `DeviceDetail`.
   */
  protected open({ id }: Device, { areaId, name }: StoragePlace, condition: Column): void {
    void this.nav.push(pageName(this.branch(), `${condition.page!}Detail`), { id, areaId, areaName: name });
  }
}
