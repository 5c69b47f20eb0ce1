import { signal, type WritableSignal } from '@angular/core';
import { Finding, missingInput, type FindingForm, type FindingContent } from '../../../components/finding/finding';
import { parseScore, type Score } from '../../../components/finding/score';

/** The subject of an answer: an area, an item in an area, a device, or an item of a risk assessment. */
export interface Subject {
  id: string;
  name: string;
  /** Only set for devices. */
  code?: string;
  /** Only set for devices. */
  areaName?: string;
  /** Only set for items of a risk assessment. */
  fullScore?: number;
  /** Fields of the service, sent back with the answer. */
  fields: Record<string, unknown>;
}

export interface AnswerContent {
  passed: boolean;
  point: Score;
  finding: Partial<FindingContent>;
}

const NOTHING: Partial<FindingContent> = {};

/** The answer about one subject of a patrol task. By default, an answer passes and has no score. */
export class Answer {
  readonly passed: WritableSignal<boolean>;
  readonly point: WritableSignal<Score>;
  /** Created only when needed, because most answers never fail. */
  readonly finding = signal<Finding | undefined>(undefined);
  readonly remark = signal<Finding | undefined>(undefined);
  readonly remarkShown = signal(false);
  /** The content that was last loaded or saved. */
  private stored: AnswerContent;
  /**
   * The `summary()` of this answer in each sent draft that changed the answer. If an answer from the service has one of
   * these summaries, `merge` ignores it, because it comes from the user's own draft.
   */
  private readonly draftSummaries = new Set<string>();

  constructor(
    readonly subject: Subject,
    { passed = true, point = '', finding = NOTHING }: Partial<AnswerContent> = {},
  ) {
    this.passed = signal(passed);
    this.point = signal(point);
    const hasFinding = !!(finding.text || finding.images?.length || finding.voice || finding.area);
    if (this.fails() || (hasFinding && this.getsScore())) this.finding.set(new Finding(finding));
    else if (hasFinding) {
      this.remark.set(new Finding(finding));
      this.remarkShown.set(true);
    }
    this.stored = this.content();
  }

  fails(): boolean {
    const { fullScore } = this.subject;
    return fullScore === undefined ? !this.passed() : parseScore(this.point()) < fullScore;
  }

  /** Whether both answers fail with the same score and text, or neither fails. */
  hasSameResultAs(other: Answer): boolean {
    const reason = (answer: Answer) => answer.fails() && answer.summary();
    return reason(this) === reason(other);
  }

  currentFinding(): Finding | undefined {
    return this.fails() ? this.finding() : this.remark();
  }

  judge(passed: boolean): void {
    this.passed.set(passed);
    this.remarkShown.set(false);
    this.createMissingFinding();
  }

  setPoint(point: Score): void {
    this.point.set(point);
    this.createMissingFinding();
  }

  showRemark(shown: boolean): void {
    if (!this.remark()) this.remark.set(new Finding());
    this.remarkShown.set(shown);
  }

  /** Brings the answer with its finding or remark into view. */
  show(): void {
    if (!this.fails() && !this.getsScore()) this.showRemark(true);
    (this.currentFinding() ?? this.finding())?.scrollRequest.set(true);
  }

  missingInput(form: FindingForm): string | undefined {
    return this.fails() ? missingInput(this.finding(), form) : undefined;
  }

  content(): AnswerContent {
    const finding = this.findingToSend();
    const content = !finding || finding.empty() ? NOTHING : finding.content();
    return { passed: this.passed(), point: this.point(), finding: content };
  }

  /** Whether the answer, or a sent draft of it, contains input. */
  hasInput(): boolean {
    if (this.draftSummaries.size) return true;
    return this.fails() || this.findingToSend()?.empty() === false || !Number.isNaN(parseScore(this.point()));
  }

  changed(): boolean {
    const finding = this.findingToSend();
    return finding?.running() || finding?.failed() || JSON.stringify(this.content()) !== JSON.stringify(this.stored);
  }

  markSaved(): void {
    this.stored = this.content();
  }

  /** Call this before sending a draft, because the reply may be lost. */
  rememberDraft(): void {
    if (this.changed()) this.draftSummaries.add(this.summary());
  }

  /**
   * Takes over another member's newer answer. If the user has changed this one, keeps the change, but adds what the
   * other member has written since. If that is about a problem, the answer fails.
   */
  merge(newer: Answer): void {
    if (this.draftSummaries.has(newer.summary())) return;
    const theirs = newer.currentFinding();
    if (!this.changed()) this.copyFrom(newer);
    else if (theirs?.hasNews(this.stored.finding)) {
      const mine = this.currentFinding() ?? new Finding();
      mine.merge(theirs, this.fails() === newer.fails() ? this.stored.finding : NOTHING);
      if (!this.fails()) {
        this.copyFrom(newer);
        (newer.fails() ? this.finding : this.remark).set(mine);
      }
    }
    this.stored = newer.content();
    this.draftSummaries.clear();
  }

  /** Returns a copy that can be changed and discarded. */
  copy(): Answer {
    const copy = new Answer(this.subject);
    copy.copyFrom(this);
    copy.finding.update((finding) => finding?.copy());
    copy.remark.update((remark) => remark?.copy());
    return copy;
  }

  copyFrom(other: Answer): void {
    this.passed.set(other.passed());
    this.point.set(other.point());
    this.finding.set(other.finding());
    this.remark.set(other.remark());
    this.remarkShown.set(other.remarkShown());
  }

  /** Scored answers send their finding even if they pass. */
  private findingToSend(): Finding | undefined {
    return this.getsScore() ? this.finding() : this.currentFinding();
  }

  /** Returns the result, the score and the text as one string, to compare answers. */
  private summary(): string {
    return [this.fails(), parseScore(this.point()), this.currentFinding()?.text().trim() ?? ''].join();
  }

  private getsScore(): boolean {
    return this.subject.fullScore !== undefined;
  }

  private createMissingFinding(): void {
    if (this.fails() && !this.finding()) this.finding.set(new Finding());
  }
}
