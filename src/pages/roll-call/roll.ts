import { computed, linkedSignal, signal, type Signal } from '@angular/core';
import type { Missing, Pupil, Reason } from './roll-call.service';

type Mark = Required<Pick<Missing, 'state' | 'remark'>>;

/** A class as its teacher calls the roll: everybody is there until marked as missing. */
export class Roll {
  /** By the pupils' ids, as text; another class, or a roll that was called before, begins with its own. */
  private readonly marks = linkedSignal((): ReadonlyMap<string, Mark> => {
    this.pupils();
    return new Map(this.recorded().map(({ studentId, state, remark = '' }) => [`${studentId}`, { state, remark }]));
  });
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
  markOf(id: string): Mark | undefined {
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
    this.marks.update((marks) => {
      const changed = new Map(marks);
      if (mark) changed.set(`${id}`, mark);
      else changed.delete(`${id}`);
      return changed;
    });
  }
}
