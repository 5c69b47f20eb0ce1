/*
 * Collects the fields of a new report in one draft and sends them as a new record. The kind
 * decides which stages appear, and each stage becomes a form that writes to the shared draft. The
 * submit button runs `submit`, which has the fields of the visible stages validated and passes the
 * result of `body` to `RecordService.create`. After success, the page shows a message and closes.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Draft } from '../../components/fields/draft';
import type { RecordData } from '../../components/fields/field';
import { FieldForm } from '../../components/fields/field-form.component';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { action } from '../../core/requests/action';
import type { PickedDevice, Place } from '../../core/school/equipment.service';
import { DebounceClickDirective } from './debounce-click.directive';
import { kindOf } from './kinds';
import { bodyOf } from './record-kind';
import { RecordService } from './record.service';

/** The form of a new report. With `quick`, it has all stages and completes the record. */
@Component({
  selector: 'app-record-report-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DebounceClickDirective, FieldForm, IonContent, IonFooter, PageHeader],
  template: `
    <ion-header [heading]="heading()" />
    <ion-content>
      <div class="card">
        <button class="row" [class.opens]="!isKindFixed()" [disabled]="isKindFixed()" (click)="selectKind()">
          <span class="name">上报应用类型:</span>
          <span class="value">{{ quick() ? kind().texts.report : kind().texts.app }}</span>
        </button>
      </div>
      @for (stage of stages(); track stage) {
        <app-field-form
          [heading]="quick() ? stage.title : ''"
          [fields]="stage.fields"
          [draft]="draft"
          [places]="places()"
        />
      }
    </ion-content>
    <ion-footer class="actions">
      <button
        class="main"
        DebounceClick
        [debounceTime]="kind().debounceTime"
        [disabled]="submit.busy()"
        (debounceClick)="submit.run()"
      >
        提交
      </button>
    </ion-footer>
  `,
})
export class RecordReportPage {
  readonly page = inject<Page<void>>(Page);
  readonly kind = input.required({ transform: kindOf });
  readonly quick = input(false);
  /** The preselected area, for example from a scanned QR code. */
  readonly area = input<Place>();
  /** The preselected device, for example from a scanned QR code. */
  readonly equipment = input<PickedDevice>();

  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly records = inject(RecordService);
  private readonly util = inject(UtilService);

  /**
   * The start values are given as a function because `area` and `equipment` are still undefined
   * while the fields are initialised.
   */
  protected readonly draft = new Draft(() => ({
    phone: this.profile.user()?.phone,
    area: this.area(),
    equipment: this.equipment(),
  }));
  /**
   * The quick heading needs both the `quick` input and a kind that has one. In all other cases,
   * the ordinary report text is used.
   */
  protected readonly heading = computed(() => (this.quick() && this.kind().quick?.report) || this.kind().texts.report);
  /**
   * An end of `undefined` keeps all stages, while 1 keeps only the first. For repairs, that is all
   * four stages or just 'create', so the creating stage must come first in the kind.
   */
  protected readonly stages = computed(() => this.kind().stages.slice(0, this.quick() ? undefined : 1));
  /**
   * Derived from the draft, so the places follow what the user picks for the kind's `subject`. The
   * forms and the request body both use them.
   */
  protected readonly places = computed(() => this.draft.places(this.kind().subject));
  /**
   * The button for another kind is disabled in the quick form, and also when the preselected
   * device already brings its area.
   */
  protected readonly isKindFixed = computed(() => this.quick() || !!this.equipment()?.area);

  protected readonly submit = action(() => this.records.create(this.kind(), this.body(), this.quick()), {
    // A stage can have its fields checked in another order than they are shown in. Without
    // `validationOrder`, the order of `fields` applies.
    validate: () => this.draft.check(this.stages().flatMap(({ fields, validationOrder = fields }) => validationOrder)),
    cover: '上报中',
    // The list and to-do pages watch this same id, so it must stay equal to theirs for them to
    // learn of the new record.
    changes: () => this.kind().id,
    done: () => {
      this.util.presentToast('提交成功');
      this.page.closeSoon();
    },
  });

  protected selectKind(): void {
    // Hands over the first place only, which is undefined as long as none is chosen.
    void this.nav.push('AppSelectPage', { area: this.places()[0] });
  }

  private body(): RecordData {
    const state = this.quick() ? { state: 'COMPLETED', shareable: true } : { state: 'CREATED' };
    const areaIds = this.places().map(({ id }) => id);
    // The entered values are spread last, so a field named `state` or `areaIds` would replace the
    // value set here.
    return { ...state, areaIds, ...bodyOf(this.stages(), this.draft) };
  }
}
