import { ChangeDetectionStrategy, Component, effect, inject, input, model, untracked } from '@angular/core';
import { NavService } from '../../core/navigation/nav.service';
import { listOf } from '../../core/requests/api.service';
import { EquipmentService, type PickedDevice, type Place } from '../../core/school/equipment.service';
import type { Start } from './field';

/** The device that a report is about. One that was scanned stays; for a scanned area the field proposes one there. */
@Component({
  selector: 'app-device-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <button class="row" [class.opens]="!fixed()" [disabled]="fixed()" (click)="select()">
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

  constructor() {
    effect(() => {
      const { area } = this.start();
      if (area && !untracked(this.device)) void this.propose(area);
    });
  }

  protected fixed(): boolean {
    return !!this.start().equipment?.area;
  }

  protected async select(): Promise<void> {
    const area = [...this.places()];
    const isAreaCode = !!this.start().area;
    const chosen = await this.nav.open('EquipmentSelectListPage', { isAreaCode, area, ...this.among() });
    if (chosen) this.device.set(chosen);
  }

  /** The newest unit of the area's first kind, unless the user was quicker. */
  private async propose(area: Place): Promise<void> {
    const kinds = await this.equipment.kindsOf(area);
    const kind = kinds.ok ? kinds.data?.[0] : undefined;
    if (!kind) return;
    const units = await listOf(this.equipment.units(kind, 0, [{ name: 'areaId', op: '=', value: area.id }], 1));
    const unit = units.ok ? units.data[0] : undefined;
    if (unit && !this.device()) this.device.set({ ...kind, ...unit });
  }
}
