import { ChangeDetectionStrategy, Component, inject, input, linkedSignal, signal } from '@angular/core';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { SearchField, searchFor } from '../../components/lists/search-field.component';
import { PageHeader } from '../../components/page/page-header.component';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import type { SearchFilter } from '../../core/requests/api.service';
import { EquipmentService, type Device, type DeviceItem, type Place } from '../../core/school/equipment.service';
import { RowOf } from '../../directives/row-of.directive';
import { CHOICE_HEIGHT, ChoiceRow } from './choice-row.component';

/** Page to choose a unit of one kind of device (`data`). */
@Component({
  selector: 'app-equipment-check-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [ChoiceRow, ListContent, PageHeader, RowOf, SearchField],
  template: `
    <ion-header [heading]="data().name || '设备编码'">
      <app-search-field below placeholder="搜索编号" [(text)]="text" (entered)="search.begin()" />
      <button below class="row opens" (click)="selectArea()">
        <span class="name">全部区域:</span>
        <span class="value">{{ place()?.name }}</span>
      </button>
    </ion-header>
    <ion-content list empty="没有数据" [rowHeight]="rowHeight">
      <ng-template [rowOf]="list" let-unit>
        <button choice [note]="unit.area?.name" (click)="submit(unit)">{{ unit.code || '无编号' }}</button>
      </ng-template>
    </ion-content>
  `,
})
export class EquipmentCheckListPage {
  readonly page = inject<Page<void>>(Page);
  readonly data = input.required<Device>();
  /** Whether the first area of `area` is preselected. */
  readonly isAreaCode = input(false);
  /** Despite the name, true leaves out scrapped units. */
  readonly isAll = input(false);
  readonly area = input<readonly Place[]>([]);

  private readonly equipment = inject(EquipmentService);
  private readonly nav = inject(NavService);

  protected readonly rowHeight = CHOICE_HEIGHT;
  protected readonly text = signal('');
  protected readonly search = searchFor(this.text, () => this.text() || undefined);
  protected readonly place = linkedSignal(() => (this.isAreaCode() ? this.area()[0] : undefined));
  protected readonly list = pagedList(
    (): SearchFilter[] => [
      { name: 'code', op: '*', value: this.search.query() },
      { name: 'areaId', op: '=', value: this.place()?.id ?? '' },
    ],
    (filters, page) => {
      if (!this.isAll()) return this.equipment.units(this.data(), page, filters);
      const usable: SearchFilter = { name: 'state', op: '<>', value: 'SCRAPPED' };
      return this.equipment.allUnits(page, [...filters, usable, { name: 'deviceId', op: '=', value: this.data().id }]);
    },
  );

  protected async selectArea(): Promise<void> {
    const place = this.place();
    const chosen = await this.nav.modal('AreaSelectPage', { area: place ? [place] : [], single: true });
    if (!chosen || Array.isArray(chosen)) return;
    this.place.set(chosen.id ? chosen : undefined);
    this.search.begin();
  }

  /**
   * Closes all pages on which the user has chosen the device. The page that opened them gets the data of the unit and
   * its kind.
   */
  protected async submit(unit: DeviceItem): Promise<void> {
    const picked = { ...this.data(), ...unit };
    for (const name of ['EquipmentSelectListPage', 'EquipmentAreaListPage']) {
      const step = this.nav.find(name);
      step?.setResult(picked);
      if (step) await this.nav.remove(step);
    }
    await this.page.close();
  }
}
