import { computed, signal, type WritableSignal } from '@angular/core';
import { Finding, missingInput, type FindingForm } from '../../components/finding/finding';
import { parseScore, type Score } from '../../components/finding/score';
import type { Place } from '../../core/school/equipment.service';
import { parseJsonList } from '../../core/texts/loose';
import { sameId, strUrlToList } from '../../core/texts/texts';

/** A list that the service sends either as an array or as JSON text. */
type Listed<T> = readonly T[] | string | null;
type Id = number | string;

interface Labelled {
  id: Id;
  title?: string;
  name?: string;
}

/** A possible answer to an entry of the type "RADIO". */
export interface CheckChoice extends Labelled {
  unPassed?: boolean;
}

/** An entry of a table, as the service sends it. */
export interface CheckItemOption {
  id: Id;
  title?: string;
  type: 'RADIO' | 'POINT' | 'TEXT';
  /** The full score. */
  point?: Score | null;
  /** "DANGER" if users can report a danger when the entry has failed (不通过). */
  reportType?: string;
  options?: Listed<CheckChoice>;
  /** The labelled text fields of a "TEXT" entry. If missing, the entry has a single text field. */
  textOptions?: Listed<Labelled>;
  checkResult?: Partial<CheckResult> | null;
}

export interface CheckResult {
  result: Score | Listed<{ id: Id; value?: string }>;
  passed: Score | null;
  areaId: Id;
  reportDetail: string;
  reportImgs: string;
  reportAudio: string | null;
  reportAudioTime: string;
}

export interface OptionResult extends Partial<CheckResult> {
  itemOptionId: Id;
}

/** Data that all entries of a table share. */
export interface CheckContext {
  mayReportDanger: boolean;
  /** The names of the school's areas by their ids; undefined until they are loaded. */
  areaNames: () => ReadonlyMap<string, string> | undefined;
}

/** The form to report a danger with a failed entry. */
export const DANGER: FindingForm = { placeholder: '隐患描述', missing: '请填写隐患描述', voice: true, area: true };

export const INCOMPLETE = '请填写完成后再提交内容';

/** An entry of a table, with the user's answer. */
export class CheckEntry {
  /** The answer: the id of a choice, a score or a text. Empty if the entry has `fields`. */
  readonly value = signal<Score>('');
  readonly fields: readonly { id: Id; label: string; value: WritableSignal<string> }[];
  /** 1 (passed) or 0 (failed), as a number or as text. */
  readonly passed = signal<Score | null | undefined>(undefined);
  readonly danger = signal<Finding | undefined>(undefined);

  readonly id: Id;
  readonly type: CheckItemOption['type'];
  readonly title: string;
  readonly fullScore: number;
  readonly choices: readonly (CheckChoice & { label: string })[];

  readonly answered = computed(() => {
    if (this.type === 'POINT') return !Number.isNaN(parseScore(this.value()));
    return this.value() !== '' || this.fields.length > 0;
  });
  readonly failed = computed(() => isFailure(this.passed()) && (this.type === 'TEXT' || this.answered()));

  constructor(
    private readonly option: CheckItemOption,
    private readonly context: CheckContext,
  ) {
    const { result, passed, ...saved } = option.checkResult ?? {};
    this.id = option.id;
    this.type = option.type;
    this.title = option.title ?? '';
    this.fullScore = parseScore(option.point) || 0;
    this.choices = parseJsonList<CheckChoice>(option.options).map((choice) => ({ ...choice, label: labelOf(choice) }));
    const fields = this.type === 'TEXT' ? parseJsonList<Labelled>(option.textOptions) : [];
    const texts = parseJsonList<{ id: Id; value?: string }>(fields.length ? result : []);
    this.fields = fields.map((field) => {
      const { value = '' } = texts.find(({ id }) => sameId(id, field.id)) ?? {};
      return { id: field.id, label: labelOf(field), value: signal(value) };
    });
    const choice = this.choices.find(({ id }) => `${id}` === `${result}`);
    if (!fields.length) this.value.set(choice?.id ?? (result as Score | undefined) ?? '');
    this.passed.set(this.type === 'TEXT' && !isFailure(passed) ? 1 : passed);
    if (isFailure(passed)) this.danger.set(this.savedDanger(saved));
  }

  choose(choice: Id): void {
    this.value.set(choice);
    this.setPassed(!this.choices.find(({ id }) => sameId(id, choice))?.unPassed);
  }

  /** Changes `passed` only if the input is a number. */
  enterScore(point: Score): void {
    this.value.set(point);
    if (this.answered()) this.setPassed(parseScore(point) >= this.fullScore);
  }

  setPassed(passed: boolean): void {
    this.passed.set(passed ? '1' : '0');
    if (passed) this.danger.set(undefined);
    else if (this.mayReportDanger && !this.danger()) {
      const danger = new Finding();
      danger.scrollRequest.set('new');
      this.danger.set(danger);
    }
  }

  /** Returns the problem that prevents the submission, if any. */
  problem(): string | undefined {
    if (!this.answered()) return INCOMPLETE;
    return this.mayReportDanger && this.danger() ? missingInput(this.danger(), DANGER) : undefined;
  }

  /** Returns the answer to send, or undefined for a choice or score without any input. */
  result(): OptionResult | undefined {
    const danger = this.danger()?.content();
    if (!this.answered() && !danger && this.type !== 'TEXT') return undefined;
    const texts = this.fields.map(({ id, value }) => ({ id, value: value() }));
    return {
      itemOptionId: this.id,
      result: texts.length ? JSON.stringify(texts) : this.answered() ? this.value() : '',
      passed: this.passed() ?? undefined,
      areaId: danger?.area?.id ?? '',
      reportDetail: danger?.text ?? '',
      reportImgs: danger?.images.join() ?? '',
      reportAudio: danger ? (danger.voice?.url ?? null) : '',
      reportAudioTime: danger?.voice?.duration ?? '',
    };
  }

  get mayReportDanger(): boolean {
    return this.option.reportType === 'DANGER' && this.context.mayReportDanger;
  }

  copy(): CheckEntry {
    const copy = new CheckEntry(this.option, this.context);
    copy.apply(this);
    return copy;
  }

  apply(from: CheckEntry): void {
    this.value.set(from.value());
    this.passed.set(from.passed());
    this.danger.set(from.danger()?.copy());
    this.fields.forEach(({ value }, index) => value.set(from.fields[index]!.value()));
  }

  /**
   * Adds the danger that a colleague has stored since the user read the answer `original`. If the user has passed the
   * entry, it fails again.
   */
  mergeDanger(stored: CheckEntry, original: Partial<CheckResult> = {}): void {
    const read = this.savedDanger(original)?.content() ?? {};
    const mine = this.danger();
    const theirs = stored.danger();
    if (!theirs?.hasNews(read)) return;
    if (mine) return mine.merge(theirs, read);
    this.danger.set(theirs);
    if (this.failed()) return;
    this.passed.set(stored.passed());
    if (this.type !== 'TEXT') this.value.set(stored.value());
  }

  /**
   * Returns the danger that was saved with a failed entry, even if `mayReportDanger` is false: saving the table without
   * the danger would delete it. Without a saved danger, returns an empty `Finding` if `mayReportDanger` is true, and
   * undefined otherwise.
   */
  private savedDanger(saved: Partial<CheckResult>): Finding | undefined {
    const { areaId, reportDetail, reportImgs, reportAudio, reportAudioTime } = saved;
    const hasDanger = this.option.reportType === 'DANGER' && (areaId || reportDetail || reportImgs || reportAudio);
    if (!hasDanger && !this.mayReportDanger) return undefined;
    return new Finding({
      text: reportDetail ?? '',
      images: strUrlToList(reportImgs),
      voice: reportAudio ? { url: reportAudio, duration: reportAudioTime ?? '' } : undefined,
      area: areaId ? this.savedArea(`${areaId}`) : undefined,
    });
  }

  /** An unknown area gets a placeholder as its name. */
  private savedArea(id: string): Place {
    const { areaNames } = this.context;
    return {
      id,
      get name() {
        return areaNames()?.get(id) ?? '原有区域';
      },
    };
  }
}

const isFailure = (passed: Score | null | undefined) => parseScore(passed) === 0;

const labelOf = ({ title, name }: Labelled) => title || name || '';
