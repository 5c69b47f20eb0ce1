/*
 * Lists the answers about one group of devices, narrowed by a search for the code, and opens a
 * device when its code is scanned. Task and group come in as inputs, and results are set directly
 * on the answers, so there is nothing to save here. While the task is editable, leaving is held up
 * until each failed answer is complete. This check and the wait for uploads both use `show` to
 * bring the answer in question into view.
 */
import { ChangeDetectionStrategy, Component, computed, effect, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { SearchField } from '../../../components/lists/search-field.component';
import { waitForUploads } from '../../../components/media/uploads';
import { PageHeader } from '../../../components/page/page-header.component';
import { ScanButton } from '../../../components/page/scan-button.component';
import { UtilService } from '../../../core/dialogs/util.service';
import { NavService } from '../../../core/navigation/nav.service';
import { Page } from '../../../core/navigation/page';
import { ProfileService } from '../../../core/profile.service';
import { QrcodeService } from '../../../core/scan/qrcode.service';
import type { Answer } from './answer';
import { AnswerList } from './answer-list.component';
import type { OpenTask } from './open-task';
import type { Group } from './task-kind';

/** Page to check the devices of one kind in an area. Scanning a code opens its device. */
@Component({
  selector: 'app-patrol-device-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AnswerList, IonContent, PageHeader, ScanButton, SearchField],
  template: `
    <ion-header [heading]="group()?.name ?? ''">
      <app-scan-button label="扫一扫" (scan)="scan()" />
      <app-search-field below placeholder="搜索设备编号" [(text)]="text" />
      <div below class="row soft">
        <span class="grow">编号</span>
        <span>巡查结果</span>
      </div>
    </ion-header>
    <ion-content>
      @if (shown(); as group) {
        <app-answer-list [task]="task()!" [groups]="[group]" [byCode]="true" />
      } @else {
        <p class="empty">没有数据</p>
      }
    </ion-content>
  `,
  styles: `
    .row {
      min-height: 36px;
      padding-block: 0;
    }
  `,
})
export class PatrolDeviceListPage {
  readonly page = inject<Page>(Page);
  readonly task = input<OpenTask>();
  readonly group = input<Group>();

  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly qrcode = inject(QrcodeService);
  private readonly util = inject(UtilService);

  protected readonly text = signal('');
  /**
   * The group is copied with fewer answers, but the answers are the same objects, so judging them
   * here changes the task. Without a match the result is `undefined`, and the page shows its empty
   * text.
   */
  protected readonly shown = computed(() => {
    const group = this.group();
    // Blank text keeps all devices. Case is ignored, so `ab` finds `AB-01`, and a device without a
    // code matches no text.
    const text = this.text().trim() && this.text().toLowerCase();
    const answers = group?.answers.filter(({ subject }) => !text || subject.code?.toLowerCase().includes(text));
    return answers?.length ? { ...group!, answers } : undefined;
  });

  constructor() {
    effect(() => this.page.askBeforeLeaving(this.task()?.editable() ? () => this.mayLeave() : undefined));
    // An answer without a finding becomes an empty array, which `flatMap` drops.
    waitForUploads(
      () => this.group()?.answers.flatMap((answer) => answer.currentFinding() ?? []) ?? [],
      (finding) => this.show(this.group()!.answers.find((answer) => answer.currentFinding() === finding)!),
    );
  }

  protected async scan(): Promise<void> {
    const code = await this.nav.modal('ScanPage');
    if (!code) return;
    const former = this.profile.currentRet();
    const found = await this.qrcode.checkQrcode(code);
    // `checkQrcode` switches to the code's school. The task may be in another.
    this.profile.switchRelation(former);
    // Checked only after switching back, so the former school is also restored when the code leads
    // to nothing.
    if (!found) return;
    if (!('equipment' in found)) return this.util.ionAlert('无效的设备二维码');
    // Lets the user return to the whole list and not to an old search.
    this.text.set('');
    // Both ids are compared as strings, so 12 matches '12'. The search covers the whole group and
    // not just the rows shown.
    const device = String(found.equipment.id);
    const answer = this.group()?.answers.find(({ subject }) => String(subject.fields['equipmentId']) === device);
    if (answer) await this.nav.push('PatrolDeviceDetailPage', { task: this.task(), answer });
    else this.util.ionAlert('扫描的二维码不属于当前设备类别');
  }

  private async mayLeave(): Promise<boolean> {
    const form = this.task()!.kind.finding;
    // `missingInput` gives nothing for answers that pass, so only failed ones can hold the user
    // back.
    const faulty = this.group()?.answers.find((answer) => answer.missingInput(form));
    if (!faulty) return this.page.readyToSend();
    this.util.presentAlert(faulty.missingInput(form)!);
    this.show(faulty);
    return false;
  }

  private show(answer: Answer): void {
    // The search could be hiding the answer, so it is cleared first.
    this.text.set('');
    answer.show();
  }
}
