import { computed, linkedSignal, signal, type Signal } from '@angular/core';
import { marksOf, type Marks, type Missing, type Pupil, type Reason } from './roll-call.service';

type Mark = ReturnType<Marks['get']>;

/** A class as its teacher calls the roll: everybody is there until marked as missing. */
export class Roll {
  /** Another class, or a roll that was called before, begins with its own. One that was taken back is empty. */
  private readonly marks = linkedSignal((): ReadonlyMap<string, Mark> => {
    this.pupils();
    return marksOf(this.recorded());
  });
  /** Somebody was marked, even if it was taken back since. */
  readonly isBegun = computed(() => this.marks().size > 0);
  /** Part of a name: only these pupils are shown. */
  readonly words = signal('');
  readonly shown = computed(() => {
    const words = this.words().toLowerCase();
    return words.trim() ? this.pupils().filter(({ name }) => name?.toLowerCase().includes(words)) : this.pupils();
  });
  /** In the order of the class, hidden ones included. */
  readonly missing = computed(() =>
    this.pupils().flatMap(({ id, name }): Missing[] => {
      const mark = this.markOf(id);
      return mark ? [{ studentId: id, studentName: name, ...mark }] : [];
    }),
  );

  constructor(
    readonly pupils: Signal<readonly Pupil[]>,
    private readonly recorded: () => readonly Missing[] = () => [],
  ) {}

  /** Why the pupil is missing, if so. */
  markOf(id: string): Mark {
    return this.marks().get(`${id}`);
  }

  /** The same reason again means that the child is there after all. */
  mark(id: string, state: Reason): void {
    const mark = this.markOf(id);
    this.change(id, mark?.state === state ? undefined : { state, remark: mark?.remark ?? '' });
  }

  /** False when the remark is too short or too long. */
  remark(id: string, text: string): boolean {
    const [mark, remark] = [this.markOf(id), text.trim()];
    if (remark.length < 2 || remark.length > 12) return false;
    if (mark) this.change(id, { ...mark, remark });
    return true;
  }

  private change(id: string, mark?: Mark): void {
    this.marks.update((marks) => new Map(marks).set(`${id}`, mark));
  }
}
