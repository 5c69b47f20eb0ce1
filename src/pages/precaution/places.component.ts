import { ChangeDetectionStrategy, Component, booleanAttribute, inject, input } from '@angular/core';
import { ColouredText, marked } from '../../components/coloured-text.component';
import { NavService } from '../../core/nav.service';
import { CountTable } from './places-table.component';
import type { Device, Place } from './things';
import { itemsPage, type Branch, type Column } from './things-branches';

/** Devices that unfold to their places. Where it is `open`, a count leads to the things themselves. */
@Component({
  selector: 'app-places',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ColouredText, CountTable],
  template: `
    @for (device of devices(); track device) {
      <details class="card" open>
        <summary class="row unfolds">
          <h2 class="grow"><app-coloured-text [pieces]="marked(device.name, word(), 'orange')" /></h2>
        </summary>
        <app-count-table
          heading="存放位置"
          [columns]="columns()"
          [rows]="device.places"
          [word]="word()"
          [each]="opens()"
          (counted)="open(device, $event.row, $event.column)"
        />
      </details>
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
  /** Stands out in the names. */
  readonly word = input('');
  readonly opens = input(false, { transform: booleanAttribute });

  private readonly nav = inject(NavService);
  protected readonly marked = marked;

  protected open({ id }: Device, { areaId, name }: Place, condition: Column): void {
    void this.nav.push(itemsPage(this.branch(), condition), { id, areaId, areaName: name });
  }
}
