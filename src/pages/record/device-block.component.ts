/*
 * A card that stays folded until tapped, then shows the data of a kind of device and the repairs
 * of one unit. The two parts depend on separate inputs, so either can appear without the other,
 * and with neither the card unfolds to nothing. The device data comes from `project`, whose load
 * state is shown until there is data.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { deviceLines } from '../../components/equipment/device-lines';
import { UnitRepairs } from '../../components/equipment/unit-repairs.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { Lines } from '../../components/records/lines.component';
import { EquipmentService } from '../../core/school/equipment.service';

/** Unfolds to show data about a kind of device, and the repairs of one unit. */
@Component({
  selector: 'app-device-block',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Lines, LoadStateComponent, UnitRepairs],
  template: `
    <button class="row opens" [attr.aria-expanded]="open()" (click)="open.set(!open())">
      <span class="grow">设备信息与维修记录</span>
    </button>
    @if (open()) {
      @if (deviceId()) {
        <div class="block">
          @if (project.data(); as data) {
            <app-lines [lines]="lines(data)" />
          } @else {
            <app-load-state [of]="project" />
          }
        </div>
      }
      @if (unit(); as unit) {
        <app-unit-repairs [unit]="unit" />
      }
    }
  `,
  styles: `
    :host {
      display: block;
    }
    app-unit-repairs {
      border-top: 1px solid var(--line);
    }
    [aria-expanded='true']::after {
      transform: rotate(135deg);
    }
  `,
  host: { class: 'card' },
})
export class DeviceBlock {
  /** The id of the kind of device. */
  readonly deviceId = input<string>();
  /**
   * An object with the id, not the bare id; without it, the repairs are left out.
   */
  readonly unit = input<{ id: string }>();
  private readonly equipment = inject(EquipmentService);

  protected readonly open = signal(false);
  protected readonly lines = deviceLines;
  /**
   * Depends on `deviceId` but not on `open`, so folding and unfolding does not change what is
   * requested. Without an id, the result is null and no request is made.
   */
  protected readonly project = loaded(
    () => this.deviceId(),
    async (id) => (id ? this.equipment.project(id) : { ok: true, data: null }),
  );
}
