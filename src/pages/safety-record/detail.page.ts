/*
 * Shows one safety record with its attachments and offers export, download and editing as far as
 * the user's rights allow. `kind` supplies the texts, the address, the rights and the fields, so
 * the same page serves all four kinds of record. The lines, the attachments and the buttons derive
 * from `record`, and a reload updates them together. Such a reload follows a tapped notification
 * or a published change of safety records.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Attachments } from '../../components/files/attachments.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Lines, type Line } from '../../components/records/lines.component';
import { getFileType } from '../../core/device/media-kinds';
import { UtilService } from '../../core/dialogs/util.service';
import { DownloadService } from '../../core/files/download.service';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { whenNotificationTapped } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { whenChanged } from '../../core/requests/record-changes';
import { ionDateFormate } from '../../core/texts/times';
import { kindOf } from './kinds';
import { FILES, SAFETY_RECORD, fieldsOf } from './safety-kind';
import { SafetyRecordService, type Id } from './safety-record.service';
import { dayOf, stateOf } from './states';

@Component({
  selector: 'app-safety-detail-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Attachments, IonContent, IonFooter, Lines, LoadStateComponent, PageHeader],
  template: `
    <ion-header [heading]="kind().texts.detail" />
    <ion-content>
      @if (record.data()) {
        <div class="card padded"><app-lines [lines]="lines()" /></div>
        @if (urls().length) {
          <div class="card padded">
            <app-attachments readOnly [label]="files.label" [urls]="urls()" (open)="downloads.offerFile($event)" />
          </div>
        }
      } @else {
        <app-load-state [of]="record" empty="不存在该记录或已被删除" />
      }
    </ion-content>
    @if (mayExport() || mayEdit()) {
      <ion-footer class="actions">
        @if (mayExport()) {
          <button class="second" (click)="export()">导出记录清单</button>
          <button class="second" (click)="download()">下载附件</button>
        }
        @if (mayEdit()) {
          <button class="main" (click)="edit()">编辑</button>
        }
      </ion-footer>
    }
  `,
})
export class SafetyDetailPage {
  /**
   * The page receives a name such as 'drill', while reading `kind` gives the whole `SafetyKind`.
   */
  readonly kind = input.required({ transform: kindOf });
  readonly id = input.required<Id>();

  protected readonly downloads = inject(DownloadService);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly records = inject(SafetyRecordService);
  private readonly util = inject(UtilService);

  protected readonly record = loaded(
    () => this.id(),
    (id) => this.records.read(this.kind(), id),
  );
  private readonly types = loaded(this.kind, (kind) => this.records.types(kind));
  /**
   * The form builds its fields with the same call, so both pages show the same labels in the same
   * order.
   */
  private readonly fields = computed(() => fieldsOf(this.kind(), this.types));
  protected readonly lines = computed((): Line[] => {
    const record = this.record.data() ?? {};
    // Removes hints for the form, such as "（小时）".
    const values = this.fields().map((field): Line => [field.label.replace(/（.+）/, ''), field.textOf(record)]);
    return [['状态', stateOf(record)?.label], ...values];
  });
  protected readonly files = FILES;
  /**
   * Uses the start value of the form's file field, which also copes with a record that hasn't
   * loaded.
   */
  protected readonly urls = computed(() => FILES.start({ record: this.record.data() }).map(({ fileUrl }) => fileUrl));

  protected readonly mayExport = computed(() => !!this.record.data() && this.may('export'));
  /**
   * The user needs a record that isn't submitted, must have created it and must hold the update
   * right. State 1 means submitted; the comparison as text accepts both 1 and '1'.
   */
  protected readonly mayEdit = computed(() => {
    const record = this.record.data();
    return !!record && `${record.state}` !== '1' && this.profile.isMine(record.createBy) && this.may('update');
  });

  constructor() {
    // A refusal code of 0 keeps the page open, which drills ask for with `staysWhenRefused`. The
    // `computed` delays reading `kind`, which has no value in the constructor.
    closeWhenRefused({ refusalCode: computed(() => (this.kind().staysWhenRefused ? 0 : this.record.refusalCode())) });
    preloadPages(() => [this.mayEdit() ? `${this.kind().page}EditPage` : undefined]);
    whenNotificationTapped(() => void this.record.reload());
    // The form publishes this change when it saves. After a submission, the reload brings state 1,
    // and the edit button goes away.
    whenChanged(
      () => SAFETY_RECORD,
      () => void this.record.reload(),
    );
  }

  protected edit(): void {
    void this.nav.push(`${this.kind().page}EditPage`, { id: this.record.data()?.id });
  }

  /**
   * The record is sure to exist here, because the button appears only while `mayExport` is true,
   * and that requires data.
   */
  protected async export(): Promise<void> {
    const day = this.day();
    const { sheet } = this.kind().texts;
    const url = this.records.recordSheet(this.kind(), this.record.data()!.id);
    await this.downloads.offerExcel(`将${day}记录内容\n导出为Excel文档`, day + sheet, url);
  }

  protected download(): void {
    const day = this.day();
    const { attachment } = this.kind().texts;
    // One time serves the whole batch, so the number in each title has to keep the files apart:
    // two files end in "1_" and "2_" plus the same time.
    const time = ionDateFormate(new Date(), 'yyyyMMddHHmmss');
    const files = this.urls().map((url, index) => {
      return { url, title: `${day}${attachment}${index + 1}_${time}.${getFileType(url)}` };
    });
    // Without attachments, a message appears and no download starts.
    if (files.length) void this.downloads.downloadMutiFiles(files);
    else this.util.presentToast('该记录没有附件');
  }

  private day(): string {
    return dayOf(this.record.data() ?? {});
  }

  private may(action: 'export' | 'update'): boolean {
    // Joins the kind's prefix and the action, for example "sdrill:export".
    return this.profile.checkPermission(`${this.kind().right}:${action}`);
  }
}
