import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { PageHeader } from '../../components/page/page-header.component';
import { ScanButton } from '../../components/page/scan-button.component';
import { ReportRow } from '../../components/rows/report-row.component';
import { UtilService } from '../../core/dialogs/util.service';
import { FEATURES, featureOf, isAreaApp, roleOf } from '../../core/features/features';
import { revoking } from '../../core/features/revoking';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { whenShownOrChanged } from '../../core/requests/record-changes';
import { QrcodeService, type AreaTaskRow, type AreaTasks } from '../../core/scan/qrcode.service';
import { ScanService } from '../../core/scan/scan.service';
import { mToMs } from '../../core/texts/times';

const TAGS: Record<string, [label: string, colour: string]> = {
  CREATED: ['待分派', 'orange'],
  ASSIGNED: ['待处理', 'red'],
  PROCESSING: ['待处理', 'red'],
  RESOLVED: ['待验收', 'red'],
  NEW: ['未巡查', 'orange'],
};

/** The open records of the area whose code was scanned. */
@Component({
  selector: 'app-user-task-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, IonContent, IonFooter, PageHeader, ReportRow, ScanButton],
  templateUrl: './user-task.page.html',
})
export class UserTaskPage {
  readonly data = input.required<AreaTasks>();

  private readonly nav = inject(NavService);
  private readonly qrcode = inject(QrcodeService);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);
  protected readonly scan = inject(ScanService);

  protected readonly tasks = linkedSignal(() => this.data());
  protected readonly dataArray = computed(() =>
    (this.tasks().list ?? []).map((row) => ({
      row,
      // The times of bullying reports are in seconds, all others in milliseconds.
      time: row.showTypeId === 'bullying' ? mToMs(row.createTime) : row.createTime,
      tag: TAGS[row.state ?? ''],
      cancellable: row.state === 'CREATED' && !!FEATURES[row.showTypeId].revoke,
    })),
  );
  protected readonly canReport = computed(() => this.scan.mayReport(this.tasks().area));

  protected readonly revoke = revoking<AreaTaskRow>(
    (row) => row.showTypeId,
    '确认撤销这条上报信息？',
    (row) => this.tasks.update(({ area, list }) => ({ area, list: list?.filter((one) => one !== row) })),
  );

  /** The selected relation in the shown area's school. */
  private relation = this.profile.currentRet();

  constructor() {
    whenShownOrChanged(
      () => Object.keys(FEATURES).filter(isAreaApp),
      (again) => again && void this.reload(),
    );
  }

  protected async scanQR(): Promise<void> {
    await this.scan.scanQR((tasks) => {
      this.tasks.set(tasks);
      this.relation = this.profile.currentRet();
    });
    // If the scan has selected another school, but this page still shows the previous area, selects that area's school
    // again.
    this.profile.switchRelation(this.relation);
  }

  private async reload(): Promise<void> {
    const tasks = this.tasks();
    const { area, list } = await this.qrcode.getTask(tasks.area, tasks.list);
    if (list && tasks === this.tasks()) this.tasks.set({ area, list });
  }

  protected async pushDetailsPage({ id, showTypeId }: AreaTaskRow): Promise<void> {
    const page = featureOf(showTypeId)?.detail?.(id);
    const relation = this.profile.relationAs(roleOf(showTypeId));
    if (!page || !(await this.nav.pushNamed(...page, relation))) this.util.presentToast('暂无该应用');
  }
}
