import { computed, signal, type Signal, type WritableSignal } from '@angular/core';
import { lackOf, type Finding, type FindingForm } from '../../../components/finding/finding';
import { pointOf } from '../../../components/finding/score';
import type { Page } from '../../../core/navigation/page';
import { holds } from '../../../core/requests/once';
import type { PatrolMember, PatrolTask } from '../patrol';
import { Answer } from './answer';
import { kindOf, type Group, type TaskKind } from './task-kind';

/** A danger that nobody has asked about. */
export interface Problem {
  finding: Finding;
  folded: WritableSignal<boolean>;
}
export const PROBLEM: FindingForm = { placeholder: '隐患描述', missing: '请填写隐患描述', voice: true, area: true };

/** A task while it is open: what all its pages work on. */
export class OpenTask {
  readonly kind: TaskKind;
  readonly answers: readonly Answer[];
  /** Only its members answer a task, and only until it is checked. */
  readonly editable = computed(() => this.facts.state === 'NEW' && !this.checked() && this.isMember());
  readonly failures = computed(() => this.answers.filter((answer) => answer.fails()));

  /** Further problems, the one that is being written, and a suggestion. No draft takes them. */
  readonly problems = signal<readonly Problem[]>([]);
  readonly newProblem = signal<Finding | undefined>(undefined);
  readonly suggestion = signal('');
  /** What a check from here has told, as long as it got no answer. */
  unanswered?: ReturnType<OpenTask['told']>;
  /** The check has arrived: the task is no longer what it was when it was opened. */
  readonly checked = signal(false);
  /** Why what was entered here can't be sent any more, but only be read. It counts anew with every try. */
  readonly overtaken = signal('', { equal: () => false });

  constructor(
    readonly facts: PatrolTask,
    readonly groups: readonly Group[],
    readonly members: Signal<readonly PatrolMember[]>,
    private readonly isMember: () => boolean,
    /** Where it was opened. */
    readonly page: Page,
  ) {
    this.kind = kindOf(facts);
    this.answers = groups.flatMap(({ answers }) => answers);
  }

  /** Takes over what other members have answered since. */
  follow(newer: readonly Group[]): void {
    for (const [held, stored] of this.beside(newer)) if (stored) held.follow(stored);
  }

  /** All that a check tells. */
  told() {
    const findings = this.problemFindings().filter((finding) => !finding.empty());
    const problems = findings.map((finding) => finding.found());
    return {
      answers: this.answers.map((answer) => answer.said()),
      problems,
      other: problems.map(({ text }) => text).join(),
      suggestion: this.suggestion(),
    };
  }

  /** Nothing was changed since a check that got no answer. */
  isAsSent(): boolean {
    return JSON.stringify(this.told()) === JSON.stringify(this.unanswered);
  }

  /** Whether such a check has closed it. What has no score is up to the service. */
  isClosedIn(facts: PatrolTask, stored: readonly Group[]): boolean {
    const { unanswered: sent } = this;
    if (!sent || !holds(facts, sent, ['other', 'suggestion'])) return false;
    return this.beside(stored).every(([{ about }, stored], index) => {
      const answer = new Answer(about, sent.answers[index]);
      return this.lacksScore(answer) || (stored && answer.failsLike(stored));
    });
  }

  /** Each answer with the one that the service has. */
  private beside(stored: readonly Group[]) {
    return this.groups.flatMap(({ id, answers }) => {
      const within = stored.find((group) => group.id === id)?.answers;
      const byId = new Map(within?.map((answer) => [answer.about.id, answer]));
      return answers.map((answer) => [answer, byId.get(answer.about.id)] as const);
    });
  }

  /** What has its score, with a finding where it needs one. */
  done(): Answer[] {
    return this.answers.filter((answer) => this.isDone(answer));
  }

  isDone(answer: Answer): boolean {
    return !this.lacksScore(answer) && (this.facts.state === 'CHECKED' || !answer.lack(this.kind.finding));
  }

  lacksScore({ about, point }: Answer): boolean {
    return about.full !== undefined && Number.isNaN(pointOf(point()));
  }

  /** What is sent along with the answers. */
  boxes(): Finding[] {
    return this.answers.flatMap((answer) => answer.box() ?? []);
  }

  /** Whether anything would be lost with the task's pages. */
  unsaved(): boolean {
    // a list of devices was gone through, whatever came of it
    if (this.facts.patrolType === 'DEVICE') return this.answers.length > 0;
    return this.answers.some((answer) => answer.entered() || answer.changed());
  }

  /** The same for what no draft takes. */
  extras(): boolean {
    return !!this.suggestion() || this.problems().length > 0 || this.newProblem()?.empty() === false;
  }

  /** Something was entered here that the service doesn't have. */
  changed(): boolean {
    return this.extras() || this.answers.some((answer) => answer.changed());
  }

  /** Lists the new problem; what it still lacks keeps it where it is. */
  addProblem(): boolean {
    const finding = this.newProblem();
    if (!finding || lackOf(finding, PROBLEM)) return false;
    this.problems.update((held) => [...held, { finding, folded: signal(true) }]);
    this.newProblem.set(undefined);
    return true;
  }

  /** Whether all further problems can be sent; one that can't shows itself. */
  problemsReady(): boolean {
    const lacking = this.problemFindings().find((finding) => lackOf(finding, PROBLEM));
    if (lacking) this.showProblem(lacking);
    return !lacking;
  }

  /** With the one that is being written, once it says anything. */
  problemFindings(): Finding[] {
    const written = [this.newProblem() ?? []].flat().filter((finding) => !finding.empty());
    return [...this.problems().map(({ finding }) => finding), ...written];
  }

  showProblem(finding: Finding): void {
    this.problems()
      .find((problem) => problem.finding === finding)
      ?.folded.set(false);
    finding.wanted.set(true);
  }

  /** The first answer that can't be sent as it is. */
  faulty(): { answer: Answer; lack: string } | undefined {
    for (const answer of this.answers) {
      const lack = answer.lack(this.kind.finding);
      if (lack) return { answer, lack };
    }
    return undefined;
  }
}
