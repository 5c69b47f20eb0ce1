import { ChangeDetectionStrategy, Component, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../components/page/page-header.component';
import { AreaTree } from '../../components/pickers/area-tree.component';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import type { PickedDevice, Place } from '../../core/school/equipment.service';
import type { SchoolArea } from '../../core/school/school-area';

/** Page to choose an area and then a device in it. If the user selects several areas, only the first is used. */
@Component({
  selector: 'app-equipment-area-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AreaTree, IonContent, PageHeader],
  template: `
    <ion-header heading="选择区域">
      @if (!single() && selected().length) {
        <button class="link" (click)="select(selected())">确定</button>
      }
    </ion-header>
    <ion-content>
      <app-area-tree [single]="single()" [(selected)]="selected" (picked)="select([$event])" />
    </ion-content>
  `,
})
export class EquipmentAreaListPage {
  readonly page = inject<Page<PickedDevice>>(Page);
  readonly area = input<SchoolArea[]>([]);
  readonly single = input(false);
  readonly type = input('');
  readonly isAll = input(false);
  private readonly nav = inject(NavService);

  protected readonly selected = linkedSignal<SchoolArea[]>(() => [...this.area()]);

  protected select(area: readonly Place[]): void {
    const type = this.type();
    const isAll = this.isAll();
    void this.nav.push('EquipmentSelectListPage', { area, type, isAll, isAreaCode: true });
  }
}
