import { signal, type WritableSignal } from '@angular/core';
import { Finding, lackOf, type FindingForm, type Found } from '../../../components/finding/finding';
import { pointOf, type Point } from '../../../components/finding/score';

/** What is asked about: an area, a check there, a device, or something to be scored. */
export interface Subject {
  id: string;
  name: string;
  /** Of a device, and where it is. */
  code?: string;
  place?: string;
  /** The full score, where one is given. */
  full?: number;
  /** How the service knows it: every answer takes this back. */
  known: Record<string, unknown>;
}

export interface Said {
  passed: boolean;
  point: Point;
  found: Partial<Found>;
}

const NOTHING: Partial<Found> = {};

/** The answer to one thing that a patrol asks about. Nobody having looked, it passes and has no score. */
export class Answer {
  readonly passed: WritableSignal<boolean>;
  readonly point: WritableSignal<Point>;
  /** Made with the first failure: most things are in order. */
  readonly finding = signal<Finding | undefined>(undefined);
  readonly remark = signal<Finding | undefined>(undefined);
  readonly remarkShown = signal(false);
  /** As the service has it. */
  private stored: Said;
  /** What drafts have told of it. Found at the service, that is nobody else's answer. */
  private readonly drafts = new Set<string>();

  constructor(
    readonly about: Subject,
    { passed = true, point = '', found = NOTHING }: Partial<Said> = {},
  ) {
    this.passed = signal(passed);
    this.point = signal(point);
    const written = !!(found.text || found.images?.length || found.voice || found.area);
    if (this.fails() || (written && this.scored())) this.finding.set(new Finding(found));
    else if (written) {
      this.remark.set(new Finding(found));
      this.remarkShown.set(true);
    }
    this.stored = this.said();
  }

  fails(): boolean {
    const { full } = this.about;
    return full === undefined ? !this.passed() : pointOf(this.point()) < full;
  }

  /** For the same reason, or neither of them does. */
  failsLike(other: Answer): boolean {
    const reason = (answer: Answer) => answer.fails() && answer.inBrief();
    return reason(this) === reason(other);
  }

  /** What the present verdict shows: a finding, or a remark on something in order. */
  box(): Finding | undefined {
    return this.fails() ? this.finding() : this.remark();
  }

  judge(passed: boolean): void {
    this.passed.set(passed);
    this.remarkShown.set(false);
    this.prepare();
  }

  give(point: Point): void {
    this.point.set(point);
    this.prepare();
  }

  showRemark(shown: boolean): void {
    if (!this.remark()) this.remark.set(new Finding());
    this.remarkShown.set(shown);
  }

  /** Brings it into sight, with what was written about it. */
  show(): void {
    if (!this.fails() && !this.scored()) this.showRemark(true);
    (this.box() ?? this.finding())?.wanted.set(true);
  }

  /** What is missing in its finding, if it has to have one. */
  lack(form: FindingForm): string | undefined {
    return this.fails() ? lackOf(this.finding(), form) : undefined;
  }

  said(): Said {
    const sent = this.sent();
    return { passed: this.passed(), point: this.point(), found: !sent || sent.empty() ? NOTHING : sent.found() };
  }

  /** Something was entered, here or before. */
  entered(): boolean {
    if (this.drafts.size) return true;
    return this.fails() || this.sent()?.empty() === false || !Number.isNaN(pointOf(this.point()));
  }

  /** The user has changed it since it was read or saved. */
  changed(): boolean {
    const sent = this.sent();
    return sent?.running() || sent?.failed() || JSON.stringify(this.said()) !== JSON.stringify(this.stored);
  }

  saved(): void {
    this.stored = this.said();
  }

  /** It goes into a draft, of which nobody may hear whether it has arrived. */
  drafted(): void {
    if (this.changed()) this.drafts.add(this.inBrief());
  }

  /** Takes over what somebody else has answered since, unless the user has an answer, too. */
  follow(newer: Answer): void {
    if (this.changed() || this.drafts.has(newer.inBrief())) return;
    this.take(newer);
    this.saved();
    this.drafts.clear();
  }

  /** To try something that may be dropped again. */
  copy(): Answer {
    const copy = new Answer(this.about);
    copy.take(this);
    copy.finding.update((finding) => finding?.copy());
    copy.remark.update((remark) => remark?.copy());
    return copy;
  }

  take(other: Answer): void {
    this.passed.set(other.passed());
    this.point.set(other.point());
    this.finding.set(other.finding());
    this.remark.set(other.remark());
    this.remarkShown.set(other.remarkShown());
  }

  /** With a score, what was found is sent whatever the score. */
  private sent(): Finding | undefined {
    return this.scored() ? this.finding() : this.box();
  }

  /** The verdict, and the words for it. */
  private inBrief(): string {
    return [this.fails(), pointOf(this.point()), this.box()?.text().trim() ?? ''].join();
  }

  private scored(): boolean {
    return this.about.full !== undefined;
  }

  private prepare(): void {
    if (this.fails() && !this.finding()) this.finding.set(new Finding());
  }
}
