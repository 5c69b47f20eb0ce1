/*
 * Edits a safety record of any kind and saves it as a draft or submits it. `read` fetches the
 * record, `draft` starts from it, and `save` checks the fields, sends their values and publishes
 * the change to other pages. A new record skips the request and starts with an empty draft. A
 * record that has already been submitted never reaches the form.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Draft } from '../../components/fields/draft';
import { FieldForm } from '../../components/fields/field-form.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';
import { action } from '../../core/requests/action';
import type { Reply } from '../../core/requests/api.service';
import { RecordChanges } from '../../core/requests/record-changes';
import { kindOf } from './kinds';
import { SAFETY_RECORD, fieldsOf } from './safety-kind';
import { ALREADY_SUBMITTED, SafetyRecordService, type Id, type SafetyRecord } from './safety-record.service';

/** The form for a new, drafted or returned record. Saving a draft keeps the page open. */
@Component({
  selector: 'app-safety-form-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FieldForm, IonContent, IonFooter, LoadStateComponent, PageHeader],
  template: `
    <ion-header [heading]="id() === undefined ? kind().texts.add : kind().texts.edit" />
    <ion-content>
      @if (mayChange()) {
        <app-field-form [fields]="fields()" [draft]="draft" />
      } @else {
        <app-load-state [of]="record" empty="不存在该记录或已被删除" />
      }
    </ion-content>
    @if (mayChange()) {
      <ion-footer class="actions">
        <button class="second" [disabled]="save.busy()" (click)="save.run(0)">存为草稿</button>
        <button class="main" [disabled]="save.busy()" (click)="save.run(1)">确定提交</button>
      </ion-footer>
    }
  `,
})
export class SafetyFormPage {
  readonly page = inject<Page<void>>(Page);
  readonly kind = input.required({ transform: kindOf });
  /** Undefined for a new record. */
  readonly id = input<Id>();

  private readonly records = inject(SafetyRecordService);
  private readonly recordChanges = inject(RecordChanges);
  private readonly util = inject(UtilService);

  protected readonly record = loaded(
    () => this.id(),
    (id) => this.read(id),
  );
  /**
   * A new record can be edited at once. An existing one needs data, so a failed load leaves the
   * load state on screen and hides the buttons.
   */
  protected readonly mayChange = computed(() => this.id() === undefined || !!this.record.data());
  private readonly types = loaded(this.kind, (kind) => this.records.types(kind));
  protected readonly fields = computed(() => fieldsOf(this.kind(), this.types));
  /**
   * Takes a function, because the record hasn't loaded when the draft is created.
   */
  protected readonly draft = new Draft(() => ({ record: this.record.data() }));
  /** The id of the record; undefined until a new record is saved. */
  private readonly savedId = linkedSignal(() => this.id());

  /**
   * Passes the signal `savedId` rather than its value, so that the id of a new record can be
   * stored in it. Saving a draft twice then updates one record instead of creating two. `state`
   * comes last, so it overrides a state from the draft's body.
   */
  protected readonly save = action(
    (state: 0 | 1) => this.records.save(this.kind(), this.savedId, { ...this.draft.body(this.fields()), state }),
    {
      validate: () => this.draft.checkInOrder(this.fields()),
      warn: (problem) => this.util.ionAlert(problem),
      cover: '提交中',
      changes: SAFETY_RECORD,
      done: (_, state) => {
        this.util.presentToast(state ? '保存成功' : '保存草稿成功');
        // A draft has state 0, which is falsy, so the page stays open for more changes.
        if (state) this.page.closeSoon(undefined, 2000);
      },
    },
  );

  constructor() {
    closeWhenRefused(this.record);
  }

  /** Refuses submitted records. */
  private async read(id?: Id): Promise<Reply<SafetyRecord | undefined>> {
    // Reports success without data, since there is nothing to fetch for a new record.
    if (id === undefined) return { ok: true, data: undefined };
    const reply = await this.records.read(this.kind(), id);
    // Failed replies and records in other states pass through unchanged. The comparison as text
    // accepts both 1 and '1', and missing data gives "undefined", which passes too.
    if (!reply.ok || `${reply.data?.state}` !== '1') return reply;
    // Reloads the pages below, which may still show the record as a draft.
    this.recordChanges.publish(SAFETY_RECORD);
    // Replaces the reply, so the submitted record's content doesn't get into the draft.
    return ALREADY_SUBMITTED;
  }
}
