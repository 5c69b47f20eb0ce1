/*
 * Keeps the device of a report in the two-way `device`, which is filled by preselection or by a
 * choice on the list page. If the start has an area and no device is held, the effect calls
 * `preselect`, which gets a candidate from `newestDeviceIn`. A result of `select` replaces
 * whatever is held, while a preselected device gives way to one that is already there.
 */
import { ChangeDetectionStrategy, Component, effect, inject, input, model, untracked } from '@angular/core';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { listOf, type Reply } from '../../core/requests/api.service';
import { NO_CONNECTION } from '../../core/requests/http.service';
import { EquipmentService, type PickedDevice, type Place } from '../../core/school/equipment.service';
import type { Start } from './field';

/**
 * A form row for the device of a report. A scanned device can't be changed. For a given area, one of its devices is
 * preselected.
 */
@Component({
  selector: 'app-device-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <button class="row" [class.opens]="!isFixed()" [disabled]="isFixed()" (click)="select()">
      <span class="name required">{{ label() }}:</span>
      <span class="value" [class.soft]="!device()">
        {{ device()?.name ?? '请选择设备' }}
        @if (device()?.code || device()?.area?.name) {
          <small class="soft">{{ device()?.code }} {{ device()?.area?.name }}</small>
        }
      </span>
    </button>
  `,
  styles: `
    small {
      display: block;
      font-size: var(--small);
    }
  `,
})
export class DeviceField {
  readonly label = input.required<string>();
  readonly start = input.required<Start>();
  readonly places = input.required<readonly Place[]>();
  readonly among = input<{ type?: string; isAll?: boolean }>({});
  readonly device = model<PickedDevice>();

  private readonly equipment = inject(EquipmentService);
  private readonly nav = inject(NavService);
  private readonly page = inject(Page);
  private readonly util = inject(UtilService);

  constructor() {
    effect(() => {
      const { area } = this.start();
      // Without `untracked`, clearing the device would run the effect again and preselect another
      // one.
      if (area && !untracked(this.device)) void this.preselect(area);
    });
  }

  /**
   * A device whose area is unknown does not lock the row.
   */
  protected isFixed(): boolean {
    return !!this.start().equipment?.area;
  }

  protected async select(): Promise<void> {
    // A copy, so that the opened page can't change the array of the input.
    const area = [...this.places()];
    const isAreaCode = !!this.start().area;
    const chosen = await this.nav.open('EquipmentSelectListPage', { isAreaCode, area, ...this.among() });
    if (chosen) this.device.set(chosen);
  }

  private async preselect(area: Place): Promise<void> {
    const device = await this.newestDeviceIn(area);
    // The requests take time, so the user may have chosen a device or left the page by now.
    if (this.device() || !this.page.isOpen()) return;
    if (device.ok) this.device.set(device.data);
    else if (!device.refused) this.util.presentToast(NO_CONNECTION);
  }

  /** Returns the newest device of the first kind in the area; undefined if there is none. */
  private async newestDeviceIn(area: Place): Promise<Reply<PickedDevice | undefined>> {
    const kinds = await this.equipment.kindsOf(area);
    // Failed replies are returned as they are, because `preselect` shows its message only for
    // those that were not refused.
    if (!kinds.ok) return kinds;
    const [kind] = kinds.data;
    if (!kind) return { ok: true, data: undefined };
    const devices = await listOf(this.equipment.units(kind, 0, [{ name: 'areaId', op: '=', value: area.id }], 1));
    if (!devices.ok) return devices;
    const [device] = devices.data;
    // The device is spread last, so its values win: `{ id: '1', name: 'Pump' }` and `{ id: '7' }`
    // give id 7 with the name "Pump". An empty list gives undefined in a successful reply.
    return { ok: true, data: device && { ...kind, ...device } };
  }
}
