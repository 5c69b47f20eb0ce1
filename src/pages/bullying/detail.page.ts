/*
 * Shows one report by stages and lets the user take the next step. `record` loads the report, with
 * its steps if `manage` is set, and nearly everything else is computed from it: the reached stage,
 * the visible steps, the form and the permission to act. The form's values live in `draft`, which
 * `submit` checks and turns into a dispatch or a settlement, depending on the reached stage.
 * Corrections happen on the form page, which may hand back a draft that came too late.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { Comments } from '../../components/comments/comments.component';
import type { Discussion } from '../../components/comments/discussion';
import { Draft } from '../../components/fields/draft';
import { deadline, media, radioChoice, persons, text, type Field } from '../../components/fields/field';
import { FieldForm } from '../../components/fields/field-form.component';
import { UnsentTexts } from '../../components/fields/unsent-texts.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { ReportSummary } from '../../components/records/report-summary.component';
import { StageBar, shownStage } from '../../components/records/stage-bar.component';
import { stepAction } from '../../components/records/step-action';
import { Steps, showNewSteps, type Step } from '../../components/records/steps.component';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page, whenNotificationTapped } from '../../core/navigation/page';
import { ProfileService } from '../../core/profile.service';
import type { Reply } from '../../core/requests/api.service';
import { hasSameValues, type Once } from '../../core/requests/once';
import { fixTime, oldestFirst } from '../../core/texts/times';
import { BullyingService } from './bullying.service';
import { discussionOf } from './discussion';
import {
  essentialsOf,
  isInCharge,
  isReturned,
  stageOf,
  type BullyingReport,
  type Outcome,
  type ProcessStep,
  type Staff,
} from './report';
import { DESCRIPTION, peopleToCall, reportStepOf, stepOf } from './steps';

/**
 * Builds the person fields, which differ in key, label and `type`. Only the field for the person
 * in charge passes a message for a missing choice.
 */
const role = (key: string, label: string, type: number, missing?: string) =>
  persons(key, '', label, type, missing, 'bullyingUserPage');
const IN_CHARGE = role('defuseId', '化解负责人', 1, '请选择化解负责人');
const ASSISTANTS = role('helperId', '化解协办人', 2);
const POLICE = role('policeId', '处理校警', 3);
const ADVICE = text('description', '化解欺凌建议', '请输入化解欺凌建议（100字以内）', '请填写化解欺凌建议');
const DEADLINE = deadline('defuseEndTime', '化解时限', '请选择化解时限');

/**
 * The keys are the values that `settle` sends as `processState` and looks up in `OUTCOMES`, so
 * they must stay equal to the `Outcome` values.
 */
const OUTCOME = radioChoice('processState', '处理状态', { DEFUSE: '已化解', UNDEFUSE: '未化解', RETURN: '退回' });
const EXPLANATION = text('description', '情况说明', '请输入情况说明（100字以内）');
const PICTURES = media('images', '相片或视频');

/** Returns the form for the next step of a report at this stage. */
const formAt = (stage: number): readonly Field[] =>
  stage === 1 ? [IN_CHARGE, ASSISTANTS, POLICE, ADVICE, DEADLINE] : [OUTCOME, EXPLANATION, PICTURES];

interface LoadedReport {
  report: BullyingReport;
  /** Oldest first. Only loaded with `manage`. */
  steps: readonly ProcessStep[];
  staff: readonly Staff[];
  /**
   * The message of a failed request for the steps, empty otherwise. The report itself is still
   * shown in that case.
   */
  stepsError: string;
  discussion: Discussion;
}

/** A report with its completed steps and the form of the next step. */
@Component({
  selector: 'app-bullying-detail-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    ReportSummary,
    Comments,
    FieldForm,
    IonContent,
    IonFooter,
    LoadStateComponent,
    PageHeader,
    StageBar,
    Steps,
    UnsentTexts,
  ],
  templateUrl: './detail.page.html',
})
export class BullyingDetailPage {
  readonly page = inject<Page<void>>(Page);
  readonly id = input.required<string>();
  /** Whether the page also shows how the report was handled. */
  readonly manage = input(false);

  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly reports = inject(BullyingService);
  private readonly util = inject(UtilService);

  protected readonly record = loaded(
    () => this.id(),
    (id) => this.read(id),
  );
  private readonly report = computed(() => this.record.data()?.report);
  protected readonly draft = new Draft();

  /** The index of the reached stage; 0 for a revoked report. */
  protected readonly reached = computed(() => {
    const report = this.report();
    return report ? stageOf(report) : 0;
  });
  /**
   * `record` must be declared above, because its `data` is read here at once. `reached` and
   * `mayAct` are wrapped in functions; `mayAct` is assigned further down and doesn't exist yet at
   * this point. Without `manage`, the reached stage is passed as 0.
   */
  protected readonly shown = shownStage(
    this.record.data,
    () => (this.manage() ? this.reached() : 0),
    () => this.mayAct(),
  );
  /**
   * The positions match the stage numbers: 1 is "待分派", 2 "待化解" and 3 "已完成". Stage 0 has a shorter
   * bar that ends with the revocation.
   */
  protected readonly stageLabels = computed(() =>
    this.reached() ? ['上报信息', '待分派', '待化解', '已完成'] : ['上报信息', '已撤销'],
  );
  /**
   * True while stage 1 or 2 is shown and the report isn't revoked. `steps` then leaves out the
   * report's own step, which would repeat the summary.
   */
  protected readonly showsSummary = computed(() => this.reached() > 0 && [1, 2].includes(this.shown()));
  /**
   * Open reports wait for a dispatch (1) or a settlement (2). Completed and revoked ones have no
   * next step.
   */
  protected readonly isOpen = computed(() => [1, 2].includes(this.reached()));

  /** The content of the shown stage: the report, the completed steps, or both. */
  protected readonly steps = computed((): Step[] => {
    const opened = this.record.data();
    if (!opened) return [];
    const { report, staff } = opened;
    // Leaves the user out of the people to call. `stepOf` still gets the full staff, including the
    // user.
    const others = staff.filter(({ id }) => !this.profile.isMine(id));
    const reporter = { name: report.updateBy || '游客', phone: report.mobile };
    // The reporter can be called only if there is a phone number and the user isn't the reporter.
    const reporterToCall = report.mobile && !this.profile.isMine(report.createBy) ? [reporter] : [];
    const reportSteps = this.showsSummary() ? [] : [{ ...reportStepOf(report), people: reporterToCall }];
    const completedSteps = this.shownSteps(opened).map((step) => ({
      ...stepOf(step, staff),
      people: peopleToCall(step, others),
    }));
    // A returned report begins with the reason, which matters for the next dispatch.
    return this.reached() === 1 ? [...completedSteps, ...reportSteps] : [...reportSteps, ...completedSteps];
  });

  /** The form for the next step. */
  protected readonly fields = computed(() => formAt(this.reached()));
  /**
   * The right to act changes with the stage: a dispatch needs a permission, whereas a settlement
   * depends on being in charge of this very report. A dispatcher who isn't in charge can therefore
   * act at stage 1 but not at stage 2.
   */
  protected readonly mayAct = computed(() => {
    const report = this.report();
    if (!report || !this.isOpen()) return false;
    if (this.reached() === 1) return this.profile.checkPermission('bullying:dispatch');
    return isInCharge(report, this.profile.currentRet()?.domainUserId);
  });
  /** Text fields without a form on the page. `app-unsent-texts` shows what the user had entered there. */
  protected readonly fieldsWithoutForm = computed(() =>
    [ADVICE, EXPLANATION].filter((field) => !this.mayAct() || !this.fields().includes(field)),
  );
  /** The last correction that came too late, because a colleague had already taken the next step. */
  protected readonly correction = signal(new Draft());
  protected readonly description = DESCRIPTION;
  /**
   * Reporters can correct their own report until it is dispatched, and again after it was returned
   * to stage 1.
   */
  protected readonly mayCorrect = computed(() => this.reached() === 1 && this.profile.isMine(this.report()?.createBy));

  protected readonly submit = stepAction(
    () => 'bullying',
    this.record,
    () => {
      // Without a loaded report, the result is undefined and no request is built.
      const report = this.report();
      return report && (this.reached() === 1 ? this.dispatch(report) : this.settle(report));
    },
    { cover: '保存中', delay: 2000, validate: () => this.draft.check(this.fields()), stage: this.shown },
  );

  constructor() {
    whenNotificationTapped(() => void this.record.reload());
    // Decides whether a reloaded report contains news from someone else. `seen` is the report that
    // the user had before, `now` the reloaded one.
    showNewSteps(this.report, this.draft, (now, seen) => {
      // The form must be that of the earlier stage, because the user's entries belong to it. After
      // the user's own dispatch, `now` is already at stage 2, but the draft holds the values of
      // stage 1.
      const fields = formAt(stageOf(seen));
      const keys = fields.map(({ key }) => key);
      // The user's own step comes back with the values of the draft, for example the same
      // `defuseId` and `description`, and must not be announced as new.
      const isOwn = hasSameValues(now.proccess ?? {}, this.draft.body(fields), keys);
      // Compares contents, so a reload that changed nothing essential isn't news.
      return !isOwn && JSON.stringify(essentialsOf(now)) !== JSON.stringify(essentialsOf(seen));
    });
  }

  protected openHistory(data: BullyingReport): void {
    void this.nav.push('BullyingHistoryPage', { data });
  }

  protected async correct(): Promise<void> {
    // After a failed reload, the report may be outdated. Its correction could undo a newer correction.
    if (this.record.message()) await this.record.reload();
    // The message is read again because the reload may have failed too. The form then stays
    // closed.
    if (this.record.message()) return;
    // The result is set only if a colleague was faster. After a successful correction, or if the
    // user simply goes back, there is none.
    const lateCorrection = await this.nav.open('BullyingEditPage', { data: this.report() });
    if (lateCorrection) this.correction.set(lateCorrection);
    // Runs whatever the result, because the report may have changed in each case.
    await this.record.reload();
  }

  /** Steps before the last dispatch are only on the history page. */
  private shownSteps({ report, steps }: LoadedReport): readonly ProcessStep[] {
    const shown = this.shown();
    const reached = this.reached();
    // Before a dispatch, only a returned report has a step to show. It is taken from the report
    // itself, so it is available without `manage` too.
    if (reached === 1) return report.proccess && isReturned(report) ? [report.proccess] : [];
    // A returned report can be dispatched again, so the last dispatch counts. For ASSIGN, RETURN,
    // ASSIGN, UNDEFUSE the index is 2, and the first two steps are dropped.
    const dispatched = steps.findLastIndex(({ processState }) => processState === 'ASSIGN');
    // Stage 0 shows the report alone. The index is -1 if no steps were loaded, for example without
    // `manage` or after a failed request.
    if (!shown || dispatched < 0) return [];
    const [dispatch, ...results] = steps.slice(dispatched) as [ProcessStep, ...ProcessStep[]];
    if (shown === 1) return [dispatch];
    if (shown === 3) return [dispatch, ...results];
    // The dispatch contains advice for the handlers.
    return [...(reached === 2 ? [dispatch] : []), ...results.slice(-1)];
  }

  private async read(id: string): Promise<Reply<LoadedReport | undefined>> {
    // Both requests run at the same time. Only a failure of the first one fails the page; a
    // failure of the second becomes `stepsError`.
    const [reply, history] = await Promise.all([
      this.reports.read(id),
      this.manage() ? this.reports.steps(id) : undefined,
    ]);
    if (!reply.ok) return reply;
    const report = reply.data;
    // A reply without a report is a success without data, so the computed values above must cope
    // with an undefined report.
    if (!report?.id) return { ok: true, data: undefined };
    // Not awaited, so the page doesn't wait for it. If it fails, the dispatch sends `checkView`
    // itself.
    if (!report.checkView && this.profile.checkPermission('bullying:dispatch')) void this.reports.markViewed(id);
    // Falls back to empty lists if the steps weren't requested, failed to load or came back as
    // null.
    const { proccessList = [], staffList = [] } = (history?.ok && history.data) || {};
    const data = {
      report,
      steps: proccessList.toSorted(oldestFirst),
      staff: staffList,
      stepsError: history && !history.ok ? history.message : '',
      discussion: discussionOf(this.reports, report),
    };
    return { ok: true, data };
  }

  private dispatch(report: BullyingReport): Promise<Once<unknown>> {
    // Several people are sent as one string: the ids 7 and 9 become "7,9", and no choice becomes
    // an empty string.
    const ids = (field: typeof IN_CHARGE) => this.draft.of(field)().ids.join(',');
    const assignment = { defuseId: ids(IN_CHARGE), helperId: ids(ASSISTANTS), policeId: ids(POLICE) };
    const defuseEndTime = fixTime(this.draft.of(DEADLINE)());
    return this.reports.dispatch(report, { ...assignment, defuseEndTime }, this.draft.of(ADVICE)() ?? '');
  }

  private settle(report: BullyingReport): Promise<Once<unknown>> {
    // The cast relies on the radio keys of `OUTCOME` and on the check of the form before sending.
    const outcome = this.draft.of(OUTCOME)() as Outcome;
    const explanation = this.draft.of(EXPLANATION)() ?? '';
    const pictures = this.draft.of(PICTURES)();
    return this.reports.settle(report, outcome, explanation, pictures.join(','));
  }
}
