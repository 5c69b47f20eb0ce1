/*
 * Shows a record's progress and lets the user submit what comes next. `reached`, computed from the
 * loaded record, drives the rest: which stages appear with their data, which forms are offered,
 * and whether this user may submit them. One `Draft` holds the input, and `submit` checks it,
 * builds the body from it and sends it. After a reload, `showNewSteps` gets a test that tells
 * other people's steps from the effect of this user's own request.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Comments } from '../../components/comments/comments.component';
import { Draft } from '../../components/fields/draft';
import { FieldForm } from '../../components/fields/field-form.component';
import { UnsentTexts } from '../../components/fields/unsent-texts.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { PageHeader } from '../../components/page/page-header.component';
import { ReportSummary } from '../../components/records/report-summary.component';
import { StageBar, shownStage } from '../../components/records/stage-bar.component';
import { stepAction } from '../../components/records/step-action';
import { Steps, showNewSteps } from '../../components/records/steps.component';
import { hasAnyRight } from '../../core/account/rights';
import { NavService } from '../../core/navigation/nav.service';
import { Page, whenShown } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import { ApiService } from '../../core/requests/api.service';
import { StatePipe } from '../../pipes/state.pipe';
import { discussionOf } from './discussion';
import { kindOf } from './kinds';
import { openRecord } from './open-record';
import { STAGE_LABELS, bodyOf, hasNewStep, lastStages, stageOf, stepOf, wasHandled, type Stage } from './record-kind';
import { RecordService } from './record.service';
import { Reported } from './reported.component';

/** A record with the form of its next stage or, with `quick`, the forms of all remaining stages. */
@Component({
  selector: 'app-record-detail-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ReportSummary,
    Comments,
    FieldForm,
    IonContent,
    IonFooter,
    LoadStateComponent,
    PageHeader,
    Reported,
    StageBar,
    Steps,
    StatePipe,
    UnsentTexts,
  ],
  templateUrl: './record-detail.page.html',
})
export class RecordDetailPage {
  readonly page = inject<Page<void>>(Page);
  readonly kind = input.required({ transform: kindOf });
  readonly id = input.required<string>();
  readonly quick = input(false);

  private readonly api = inject(ApiService);
  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly records = inject(RecordService);

  protected readonly record = openRecord(
    () => this.kind(),
    () => this.id(),
  );
  /** Changes with each load of the record, so that the comments reload, too. */
  protected readonly discussion = computed(() => {
    // Read only to depend on it; the value isn't used.
    this.record.data();
    return discussionOf(this.api, this.kind(), this.id());
  });
  protected readonly draft = new Draft();

  /**
   * Has one label more than there are stages, so that `reached` is a valid index for a completed
   * record, too. Disputes get 上报, 分派, 待化解 and 已完成.
   */
  protected readonly stageLabels = computed(() => [
    ...this.kind().stages.map(({ name, label }) => label ?? STAGE_LABELS[name]),
    this.kind().texts.done,
  ]);
  /** The index of the next stage: 0 if the record is cancelled, `stages.length` if it is completed. */
  protected readonly reached = computed(() => {
    const record = this.record.data();
    return record ? stageOf(this.kind(), record) : 0;
  });
  /**
   * `mayAct` is initialized further down, so it is wrapped in a function that reads it later.
   */
  protected readonly shown = shownStage(this.record.data, this.reached, () => this.mayAct());

  /**
   * The order of the cases matters: a completed record also has `shown` equal to `reached`, but
   * should list every stage after the report. At the current stage, `lastStages` picks what to
   * show. Any other choice shows just that stage: 2 gives `slice(2, 3)`, while 0 gives the empty
   * `slice(1, 1)`, which leaves out the report.
   */
  private readonly stagesWithData = computed(() => {
    const { stages } = this.kind();
    const shown = this.shown();
    if (shown === stages.length) return stages.slice(1);
    if (shown === this.reached()) return lastStages(this.kind(), this.record.data() ?? {});
    return stages.slice(Math.max(1, shown), shown + 1);
  });
  protected readonly steps = computed(() =>
    this.stagesWithData().map((stage) => stepOf(stage, this.record.data() ?? {})),
  );

  /** The next stage or, with `quick`, all remaining stages, even if the user can't submit them (see `mayAct`). */
  protected readonly nextStages = computed(() => this.stagesFrom(this.reached()));
  protected readonly oversees = hasAnyRight(() => this.kind().oversight);
  private readonly mayDispatch = hasAnyRight(() => [`${this.kind().rightPrefix}:dispatch`]);
  /**
   * Nobody can act on a cancelled or completed record, since it has no next stage. With `quick`, a
   * remaining stage is enough. Otherwise a stage without `submitters` needs the dispatch right,
   * and one with them needs the user's id in that field.
   */
  protected readonly mayAct = computed(() => {
    const next = this.nextStages()[0];
    const record = this.record.data();
    if (!next || this.quick()) return !!next;
    if (!next.submitters) return this.mayDispatch();
    // Splitting compares whole ids: "5" isn't found in "7,15". An absent list counts as no
    // permission.
    return record?.[next.submitters]?.split(',').includes(this.profile.currentRet()?.domainUserId) ?? false;
  });
  /** For `app-unsent-texts`: the fields whose form isn't on the page. */
  protected readonly fieldsWithoutForm = computed(() => {
    const stagesWithForm = this.mayAct() ? this.nextStages() : [];
    return this.kind().stages.flatMap((stage) => (stagesWithForm.includes(stage) ? [] : stage.fields));
  });
  protected readonly waitingText = computed(() => {
    const { waiting } = this.kind().texts;
    if (waiting) return waiting;
    // The names are in the plural of the id field: `handler` leads to `handlers`, `acceptor` to
    // `acceptors`. Handlers 甲 and 乙 could give 等待甲、乙处理.
    const persons: { name: string }[] = this.record.data()?.[`${this.nextStages()[0]?.submitters}s`] ?? [];
    return `等待${persons.map(({ name }) => name).join('、')}${this.stageLabels()[this.reached()]}`;
  });
  protected readonly places = computed(() => {
    const record = this.record.data();
    return record?.areaId ? [{ id: record.areaId, name: record.area?.name ?? '' }] : [];
  });

  protected readonly submit = stepAction(
    () => this.kind().id,
    this.record,
    () => {
      // Read when the button is used, so the request fits the record as loaded then. With `quick`,
      // one request covers all remaining stages.
      const stages = this.nextStages();
      const record = this.record.data();
      return record && this.records.submit(this.kind(), record, stages, bodyOf(stages, this.draft), this.quick());
    },
    {
      cover: '正在提交',
      // Checks only the fields of the stages being sent, in the order of the form.
      validate: () => this.draft.check(this.nextStages().flatMap(({ fields }) => fields)),
      stage: this.shown,
    },
  );

  constructor() {
    whenShown(() => {
      // Skipped before the first load has delivered data.
      if (this.quick() && this.record.data()) void this.record.reload();
    });
    showNewSteps(this.record.data, this.draft, (now, seen) => {
      // Starts from the `seen` record, because the current one has already moved on after a
      // submission. If it went from "CREATED" to "ASSIGNED", the stage to compare with the draft
      // is the dispatch, index 1.
      const stages = this.stagesFrom(stageOf(this.kind(), seen));
      return hasNewStep(this.kind(), now, seen) && !wasHandled(now, seen, stages, bodyOf(stages, this.draft));
    });
  }

  protected navToHistory(): void {
    void this.nav.push(`${this.kind().pagePrefix}HistoryPage`, { id: this.id() });
  }

  private stagesFrom(next: number): readonly Stage[] {
    // 0 means cancelled and must give no stage, or the report's own form would be offered. With
    // `next` 1, the result is the dispatch alone or, with `quick`, everything from the dispatch
    // on. `stages.length` gives an empty list.
    return next ? this.kind().stages.slice(next, this.quick() ? undefined : next + 1) : [];
  }
}
