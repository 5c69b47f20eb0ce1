import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { deviceLines } from '../../components/equipment/device-lines';
import { UnitRepairs } from '../../components/equipment/unit-repairs.component';
import { MediaDisplayComponent } from '../../components/media/media-display.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Tabs } from '../../components/page/tabs.component';
import { Lines, type Line } from '../../components/records/lines.component';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { whenChanged } from '../../core/requests/record-changes';
import { EquipmentService, type DeviceItem } from '../../core/school/equipment.service';

const STATES: Record<string, string> = {
  USING: '正常',
  REPAIRING: '故障',
  SCRAPPED: '已报废',
  EXPIRED: '已过期',
  OVERDUE: '即将过期',
};
const TYPES: Record<string, string> = {
  FIRE: '消防设备',
  SECURITY: '安保器械',
  MONITOR: '监控类',
  OFFICE: '日常办公设备',
  TECHNICAL: '技防设备',
  OTHER: '其他种类',
};

/** A scanned unit, with a button for its open repair or a new one. */
@Component({
  selector: 'app-equipment-detail-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonFooter, Lines, LoadStateComponent, MediaDisplayComponent, PageHeader, Tabs, UnitRepairs],
  template: `
    <ion-header heading="设备详情">
      <app-tabs below [tabs]="tabs" [(chosen)]="tab" (chosenChange)="content.scrollToTop()" />
    </ion-header>
    <ion-content #content>
      @if (tab() === tabs[0]) {
        <div class="card padded">
          @if (unit().images; as urls) {
            <app-media-display [urls]="urls" />
          }
          <app-lines [lines]="lines()" />
        </div>
        @for (more of [project, system]; track more) {
          @if (more.data(); as data) {
            <div class="card padded">
              <h2>{{ more === project ? '设备项目' : '技防系统' }}</h2>
              <app-lines [lines]="linesOf(data)" />
            </div>
          } @else if (more.message()) {
            <app-load-state [of]="more" />
          }
        }
      } @else {
        <app-unit-repairs class="card" [unit]="unit()" />
      }
    </ion-content>
    <ion-footer class="actions">
      <button class="main" (click)="pushPage()">{{ repairId() ? '查看报修进度' : '我要报修' }}</button>
    </ion-footer>
  `,
  styles: `
    .padded {
      display: grid;
      gap: var(--gap);
    }
  `,
})
export class EquipmentDetailPage {
  readonly page = inject<Page<void>>(Page);
  /** The unit's id in the scanned code, for reloading. */
  readonly id = input.required<string>();
  readonly equipment = input.required<DeviceItem>();
  /** The id of the open repair, or "". */
  readonly taskId = input('');

  private readonly devices = inject(EquipmentService);
  private readonly nav = inject(NavService);
  private readonly util = inject(UtilService);

  protected readonly tabs = [{ label: '设备信息' }, { label: '维修记录' }];
  protected readonly tab = signal(this.tabs[0]!);
  protected readonly unit = linkedSignal(() => this.equipment());
  protected readonly repairId = linkedSignal(() => this.taskId());
  protected readonly project = loaded(
    () => this.equipment().deviceId,
    (id) => this.devices.project(id),
  );
  protected readonly system = loaded(
    () => (this.equipment().type === 'TECHNICAL' && this.equipment().device?.system) || '',
    (id) => (id ? this.devices.system(id) : Promise.resolve({ ok: true as const, data: null })),
  );
  protected readonly linesOf = deviceLines;
  protected readonly lines = computed((): Line[] => {
    const unit = this.unit();
    return [
      ...deviceLines(unit),
      ['设备类型', TYPES[unit.type ?? ''] ?? '无'],
      ['设备状态', STATES[unit.state ?? '']],
      ['所在区域', unit.area?.name],
    ];
  });

  constructor() {
    whenChanged(
      () => 'equipment',
      () => void this.refresh(),
    );
  }

  protected pushPage(): void {
    const unit = this.unit();
    const equipment = { ...unit, name: unit.device?.name ?? '' };
    if (this.repairId()) void this.nav.push('RepairDetailPage', { id: this.repairId() });
    else void this.nav.push('RepairReportPage', { equipment });
  }

  private async refresh(): Promise<void> {
    const unit = await this.devices.unit(this.id());
    if (!unit.ok || !unit.data) return this.util.presentLoadFailure(unit.ok ? '没有数据' : unit.message);
    this.unit.set(unit.data);
    const repair = await this.devices.openRepair(unit.data.id);
    if (repair.ok) this.repairId.set(repair.data);
  }
}
