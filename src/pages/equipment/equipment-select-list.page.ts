import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { SearchField, searchFor } from '../../components/lists/search-field.component';
import { PageHeader } from '../../components/page/page-header.component';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import type { PagedRows, Reply } from '../../core/requests/api.service';
import { EquipmentService, type Device, type PickedDevice, type Place } from '../../core/school/equipment.service';
import { RowOf } from '../../directives/row-of.directive';
import { NamedPipe } from '../../pipes/named.pipe';
import { CHOICE_HEIGHT, ChoiceRow } from './choice-row.component';

/** Page to choose a kind of device, and then a unit in `EquipmentCheckListPage`. */
@Component({
  selector: 'app-equipment-select-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceRow, ListContent, NamedPipe, PageHeader, RowOf, SearchField],
  template: `
    <ion-header heading="设备名称">
      <app-search-field below [(text)]="text" (entered)="search.begin()" />
    </ion-header>
    <ion-content list empty="没有数据" [rowHeight]="rowHeight">
      <ng-template [rowOf]="list" let-kind>
        <button choice [note]="kind.model && '型号：' + kind.model" (click)="goToCheck(kind)">
          {{ kind.name | named }}
        </button>
      </ng-template>
    </ion-content>
  `,
})
export class EquipmentSelectListPage {
  readonly page = inject<Page<PickedDevice>>(Page);
  /** Whether to list only the kinds of device in the first area of `area`. */
  readonly isAreaCode = input(false);
  readonly area = input<readonly Place[]>([]);
  readonly type = input('');
  /** For `EquipmentCheckListPage`: despite the name, true leaves out scrapped units. */
  readonly isAll = input(false);

  private readonly equipment = inject(EquipmentService);
  private readonly nav = inject(NavService);

  protected readonly rowHeight = CHOICE_HEIGHT;
  protected readonly text = signal('');
  protected readonly search = searchFor(this.text, () => this.text() || undefined);
  protected readonly list = pagedList(this.search.query, (text, page) => {
    const [area] = this.area();
    if (this.isAreaCode() && area) return this.inArea(area, text);
    return this.equipment.kinds(page, [
      { name: 'name', op: '*', value: text },
      { name: 'type', op: '=', value: this.type() },
    ]);
  });

  protected goToCheck(data: Device): void {
    const isAreaCode = this.isAreaCode();
    const isAll = this.isAll();
    const area = this.area();
    void this.nav.push('EquipmentCheckListPage', { data, isAreaCode, isAll, area });
  }

  /** The service can't search the kinds in an area by name, so this method filters them. */
  private async inArea(area: Place, text = ''): Promise<Reply<PagedRows<Device>>> {
    const reply = await this.equipment.kindsOf(area);
    if (!reply.ok) return reply;
    const wanted = text.trim().toLowerCase();
    const rows = reply.data.filter(({ name }) => name?.toLowerCase().includes(wanted));
    return { ok: true, data: { rows, total: rows.length } };
  }
}
