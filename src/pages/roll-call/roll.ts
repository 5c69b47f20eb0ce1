import { computed, linkedSignal, signal, type Signal } from '@angular/core';
import { marksOf, type Marks, type MissingPupil, type Pupil, type Reason } from './roll-call.service';

type Mark = ReturnType<Marks['get']>;

/** A roll that the user calls or corrects. Pupils without a mark are present. */
export class Roll {
  /** The marks by pupil id; undefined if removed. Changes of the pupils or the record reset them. */
  private readonly marks = linkedSignal((): ReadonlyMap<string, Mark> => {
    this.pupils();
    return marksOf(this.recorded());
  });
  /** Stays true if marks are removed. */
  readonly isTouched = computed(() => this.marks().size > 0);
  readonly searchText = signal('');
  readonly shownPupils = computed(() => {
    const searchText = this.searchText().toLowerCase();
    return searchText.trim()
      ? this.pupils().filter(({ name }) => name?.toLowerCase().includes(searchText))
      : this.pupils();
  });
  /** In the order of the class list, including pupils hidden by the search. */
  readonly missing = computed(() =>
    this.pupils().flatMap(({ id, name }): MissingPupil[] => {
      const mark = this.markOf(id);
      return mark ? [{ studentId: id, studentName: name, ...mark }] : [];
    }),
  );

  constructor(
    readonly pupils: Signal<readonly Pupil[]>,
    private readonly recorded: () => readonly MissingPupil[] = () => [],
  ) {}

  /** Returns undefined if the pupil is present. */
  markOf(id: string): Mark {
    return this.marks().get(`${id}`);
  }

  /** Marks a pupil as missing. If the pupil is already marked with the same reason, removes the mark. */
  toggleMark(id: string, state: Reason): void {
    const mark = this.markOf(id);
    this.change(id, mark?.state === state ? undefined : { state, remark: mark?.remark ?? '' });
  }

  /** Returns false if the text is too short or too long. */
  remark(id: string, text: string): boolean {
    const mark = this.markOf(id);
    const remark = text.trim();
    if (remark.length < 2 || remark.length > 12) return false;
    if (mark) this.change(id, { ...mark, remark });
    return true;
  }

  private change(id: string, mark?: Mark): void {
    this.marks.update((marks) => new Map(marks).set(`${id}`, mark));
  }
}
