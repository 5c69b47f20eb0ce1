/*
 * Shows a single device and the places where it is stored. The `device` input goes to
 * `ThingsService.device` with the branch, and the result becomes a list of one for `Places`. Until
 * there is data, the load state takes its place. The list holds a copy with `folded: false`, so
 * the card starts unfolded, and folding it changes the copy and not the loaded device.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Places } from './places.component';
import type { Device } from './things';
import { branchOf } from './things-branches';
import { ThingsService } from './things.service';

@Component({
  selector: 'app-places-of-device-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadStateComponent, PageHeader, Places],
  template: `
    <ion-header heading="设备详情" />
    <ion-content>
      @if (places.data(); as device) {
        <app-places
          opens
          [branch]="branch()"
          [columns]="branch().columns.device"
          [devices]="[{ ...device, folded: false }]"
        />
      } @else {
        <app-load-state [of]="places" />
      }
    </ion-content>
  `,
})
export class PlacesOfDevicePage {
  readonly branch = input.required({ transform: branchOf });
  readonly device = input.required<Device>();

  private readonly things = inject(ThingsService);
  /**
   * Required inputs have no value yet while fields are initialised. So `device` is passed as a
   * signal, and `branch` is read only inside the callback.
   */
  protected readonly places = loaded(this.device, (device) => this.things.device(this.branch(), device));

  constructor() {
    closeWhenRefused(this.places);
  }
}
