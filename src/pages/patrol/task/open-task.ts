import { computed, signal, type Signal, type WritableSignal } from '@angular/core';
import { missingInput, type Finding, type FindingForm } from '../../../components/finding/finding';
import { parseScore } from '../../../components/finding/score';
import type { Page } from '../../../core/navigation/page';
import { hasSameValues } from '../../../core/requests/once';
import { sameId } from '../../../core/texts/texts';
import type { PatrolMember, PatrolTask } from '../patrol';
import { Answer } from './answer';
import { kindOf, type Group, type TaskKind } from './task-kind';

/** A danger that the user reports in addition to the answers. */
export interface Problem {
  finding: Finding;
  folded: WritableSignal<boolean>;
}
export const PROBLEM_FORM: FindingForm = {
  placeholder: '隐患描述',
  missing: '请填写隐患描述',
  voice: true,
  area: true,
};

/** An opened task. All its pages share this object. */
export class OpenTask {
  readonly kind: TaskKind;
  readonly answers: readonly Answer[];
  /**
   * Whether the user can enter answers. Stays true when `closedReason` is set, so that users are still asked before
   * they leave the page.
   */
  readonly editable = computed(() => this.facts.state === 'NEW' && !this.submitted() && this.isMember());
  readonly failures = computed(() => this.answers.filter((answer) => answer.fails()));

  /** Drafts can't contain `problems`, `newProblem` or `suggestion`. */
  readonly problems = signal<readonly Problem[]>([]);
  readonly newProblem = signal<Finding | undefined>(undefined);
  readonly suggestion = signal('');
  /** The content of the last submission if its reply is pending or lost. */
  unconfirmedSubmission?: ReturnType<OpenTask['content']>;
  /** Whether the user has submitted the task. `facts` then still has the old state. */
  readonly submitted = signal(false);
  /** Why the input can't be sent any more, or "". Setting the same reason again also triggers effects. */
  readonly closedReason = signal('', { equal: () => false });

  constructor(
    readonly facts: PatrolTask,
    readonly groups: readonly Group[],
    readonly members: Signal<readonly PatrolMember[]>,
    private readonly isMember: () => boolean,
    /** The detail page of the task. */
    readonly page: Page,
  ) {
    this.kind = kindOf(facts);
    this.answers = groups.flatMap(({ answers }) => answers);
  }

  /** Takes over other members' newer answers, but keeps answers that the user has changed. */
  merge(newer: readonly Group[]): void {
    for (const [own, stored] of this.pairWith(newer)) if (stored) own.merge(stored);
  }

  content() {
    const findings = this.problemFindings().filter((finding) => !finding.empty());
    const problems = findings.map((finding) => finding.content());
    return {
      answers: this.answers.map((answer) => answer.content()),
      problems,
      other: problems.map(({ text }) => text).join(),
      suggestion: this.suggestion(),
    };
  }

  isUnchangedSinceSubmission(): boolean {
    return JSON.stringify(this.content()) === JSON.stringify(this.unconfirmedSubmission);
  }

  /**
   * Whether a closed task was closed by the user's unconfirmed submission, not by another member. Compares the stored
   * results with the sent ones, except for risk answers without a score, because the service may store scores for them.
   */
  isClosedBySubmission(facts: PatrolTask, stored: readonly Group[]): boolean {
    const { unconfirmedSubmission: sent } = this;
    if (!sent || !hasSameValues(facts, sent, ['other', 'suggestion'])) return false;
    return this.pairWith(stored).every(([{ subject }, stored], index) => {
      const answer = new Answer(subject, sent.answers[index]);
      return this.lacksScore(answer) || (stored && answer.hasSameResultAs(stored));
    });
  }

  /** Pairs each answer with the stored one about the same subject, if any. */
  private pairWith(stored: readonly Group[]) {
    return this.groups.flatMap(({ id, answers }) => {
      const storedAnswers = stored.find((group) => sameId(group.id, id))?.answers;
      const byId = new Map(storedAnswers?.map((answer) => [answer.subject.id, answer]));
      return answers.map((answer) => [answer, byId.get(answer.subject.id)] as const);
    });
  }

  doneAnswers(): Answer[] {
    return this.answers.filter((answer) => this.isDone(answer));
  }

  /** The findings of checked tasks contain only text, so their missing fields are ignored. */
  isDone(answer: Answer): boolean {
    return !this.lacksScore(answer) && (this.facts.state === 'CHECKED' || !answer.missingInput(this.kind.finding));
  }

  lacksScore({ subject, point }: Answer): boolean {
    return subject.fullScore !== undefined && Number.isNaN(parseScore(point()));
  }

  /** Returns the findings of failed answers and the remarks on passed ones. */
  currentFindings(): Finding[] {
    return this.answers.flatMap((answer) => answer.currentFinding() ?? []);
  }

  shouldOfferDraft(): boolean {
    // Device tasks always offer it, because users often check devices without changing an answer.
    if (this.facts.patrolType === 'DEVICE') return this.answers.length > 0;
    return this.answers.some((answer) => answer.hasInput() || answer.changed());
  }

  /** Whether there is input that drafts can't contain. */
  hasExtras(): boolean {
    return !!this.suggestion() || this.problems().length > 0 || this.newProblem()?.empty() === false;
  }

  /** Whether the user has entered something that the service doesn't have. */
  changed(): boolean {
    return this.hasExtras() || this.answers.some((answer) => answer.changed());
  }

  /** Moves `newProblem` to `problems`. Returns false if it is incomplete or missing. */
  addProblem(): boolean {
    const finding = this.newProblem();
    if (!finding || missingInput(finding, PROBLEM_FORM)) return false;
    this.problems.update((problems) => [...problems, { finding, folded: signal(true) }]);
    this.newProblem.set(undefined);
    return true;
  }

  /** Whether all problems are complete. Shows the first incomplete one. */
  problemsReady(): boolean {
    const lacking = this.problemFindings().find((finding) => missingInput(finding, PROBLEM_FORM));
    if (lacking) this.showProblem(lacking);
    return !lacking;
  }

  problemFindings(): Finding[] {
    const newFindings = [this.newProblem() ?? []].flat().filter((finding) => !finding.empty());
    return [...this.problems().map(({ finding }) => finding), ...newFindings];
  }

  showProblem(finding: Finding): void {
    this.problems()
      .find((problem) => problem.finding === finding)
      ?.folded.set(false);
    finding.scrollRequest.set(true);
  }

  /** Ignores missing scores. */
  firstIncomplete(): { answer: Answer; message: string } | undefined {
    for (const answer of this.answers) {
      const message = answer.missingInput(this.kind.finding);
      if (message) return { answer, message };
    }
    return undefined;
  }
}
