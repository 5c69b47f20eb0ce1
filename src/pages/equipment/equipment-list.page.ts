import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { NamePicker } from '../../components/pickers/name-picker.component';
import { Page } from '../../core/navigation/page';
import { EquipmentService, type Device } from '../../core/school/equipment.service';

/** Modal page to choose a kind of device. */
@Component({
  selector: 'app-equipment-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, NamePicker, PageHeader],
  template: `
    <ion-header heading="设备名称" />
    <ion-content><app-name-picker [items]="kinds" (picked)="page.close($event)" /></ion-content>
  `,
})
export class EquipmentListPage {
  readonly page = inject<Page<Device>>(Page);
  private readonly equipment = inject(EquipmentService);

  protected readonly kinds = loaded(
    () => undefined,
    () => this.equipment.allKinds(),
  );
}
