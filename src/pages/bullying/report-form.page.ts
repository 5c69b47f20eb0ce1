/*
 * Collects the input for a report and sends it, either as a new report or, if `data` is set, as a
 * correction. `ngOnInit` copies an existing report into the draft, the fields edit the draft, and
 * `input` turns it back into what the service takes. A refused correction can end with the draft
 * as the result of the page, so the user's text isn't lost when a colleague was faster.
 */
import { ChangeDetectionStrategy, Component, inject, input, type OnInit } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Draft } from '../../components/fields/draft';
import { areas, readOnlyText, media, phone, voice } from '../../components/fields/field';
import { FieldForm } from '../../components/fields/field-form.component';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import { RECORD_CHANGED } from '../../core/requests/once';
import type { Place } from '../../core/school/equipment.service';
import { strUrlToList } from '../../core/texts/texts';
import { BullyingService, type ReportInput } from './bullying.service';
import type { BullyingReport } from './report';
import { DESCRIPTION } from './steps';

const PLACE = areas('regionId', '欺凌区域', '请选择欺凌区域', true);
const PICTURES = media('images', '相片或视频');
const VOICE = voice('voidUrl', '语音描述');
/**
 * Only displayed. The value that is sent is set in `input`.
 */
const SOURCE = readOnlyText('上报来源', () => 'app上报');
const PHONE = phone('mobile', '联系方式');

/** The form for a new report, or to correct a report before its dispatch. */
@Component({
  selector: 'app-bullying-report-form-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FieldForm, IonContent, IonFooter, PageHeader],
  template: `
    <ion-header heading="欺凌上报流程" />
    <ion-content>
      <div class="card">
        <button class="row" [class.opens]="!data()" [disabled]="data()" (click)="selectKind()">
          <span class="name required">上报应用类型:</span>
          <span class="value">欺凌上报</span>
        </button>
      </div>
      <app-field-form [fields]="fields" [draft]="draft" />
    </ion-content>
    <ion-footer class="actions">
      <button class="main" [disabled]="submit.busy()" (click)="submit.run()">确定提交</button>
    </ion-footer>
  `,
})
export class BullyingReportFormPage implements OnInit {
  /** The result is a correction that came too late. The report's page offers its text for copying. */
  readonly page = inject<Page<Draft>>(Page);
  /** The preselected area, for example from a scanned QR code. */
  readonly area = input<Place>();
  /** The report to correct. */
  readonly data = input<BullyingReport>();

  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly reports = inject(BullyingService);
  private readonly util = inject(UtilService);

  protected readonly fields = [PLACE, DESCRIPTION, PICTURES, VOICE, SOURCE, PHONE];
  /**
   * The function supplies the user's phone number and the preselected area as starting values. For
   * a correction, `ngOnInit` overwrites both.
   */
  protected readonly draft = new Draft(() => ({ phone: this.profile.user()?.phone, area: this.area() }));

  protected readonly submit = action(
    () => {
      const report = this.data();
      return report ? this.reports.correct(report, this.input()) : this.reports.create(this.input());
    },
    {
      validate: () => {
        const report = this.data();
        // Only new descriptions are trimmed. The text of a correction is checked and sent as it
        // stands.
        if (!report) this.draft.of(DESCRIPTION).update((story) => story?.trim());
        // Stored phone numbers may be invalid, but must not block a correction.
        return this.draft.check(report ? [PLACE, DESCRIPTION] : this.fields);
      },
      cover: '提交中',
      changes: 'bullying',
      done: () => {
        this.util.presentToast('提交成功');
        this.page.closeSoon(undefined, 2000);
      },
      failed: async (reply) => {
        const { refused, message } = reply;
        // Without a refusal, for example after a failed connection, the page stays open with the
        // input, so the user can submit again.
        if (!refused) return this.util.presentToast(message);
        // Compares the object itself, not its message: only this one reply means that the report
        // has changed in the meantime.
        if (reply !== RECORD_CHANGED) return this.util.ionAlert('提交失败，请重试');
        // Set before the question, because `close` is called without a result. If the user
        // cancels, the page stays open and keeps the draft as its result.
        this.page.setResult(this.draft);
        // Asks first, because closing the page discards most of the input.
        if (await this.util.ask({ message, cancel: '取消', ok: '查看' })) await this.page.close();
      },
    },
  );

  ngOnInit(): void {
    const report = this.data();
    if (!report) return;
    const { regionId, regionName, description, images, voidUrl, voidTime, mobile } = report;
    this.draft.of(PLACE).set([{ id: regionId ?? '', name: regionName ?? '' }]);
    this.draft.of(DESCRIPTION).set(description ?? '');
    this.draft.of(PICTURES).set(strUrlToList(images));
    // A report without a recording leaves the field undefined, which `input` later turns into a
    // null `voidUrl`.
    this.draft.of(VOICE).set(voidUrl ? { url: voidUrl, duration: voidTime ?? '' } : undefined);
    this.draft.of(PHONE).set(mobile ?? '');
  }

  protected selectKind(): void {
    void this.nav.push('AppSelectPage', { area: this.draft.of(PLACE)()[0] });
  }

  /**
   * The reverse of `ngOnInit`: lists become comma-separated strings, so the areas 3 and 8 are sent
   * as "3,8". The state is CREATED for corrections too, which puts a returned report up for
   * dispatch again.
   */
  private input(): ReportInput {
    const recording = this.draft.of(VOICE)();
    return {
      regionId: this.draft
        .of(PLACE)()
        .map(({ id }) => id)
        .join(','),
      description: this.draft.of(DESCRIPTION)() ?? '',
      images: this.draft.of(PICTURES)().join(','),
      voidUrl: recording?.url ?? null,
      voidTime: recording?.duration ?? '',
      reportSource: 'APP',
      mobile: PHONE.send(this.draft.of(PHONE)()),
      state: 'CREATED',
    };
  }
}
