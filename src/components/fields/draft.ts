import { computed, signal, untracked, type Signal, type WritableSignal } from '@angular/core';
import type { Place } from '../../core/school/equipment.service';
import type { Field, Start, Told, areas, device } from './field';

/** What was entered into a form so far. It stays, whatever becomes of a request. */
export class Draft {
  /** The field that kept the form from being sent; it counts anew with every try. */
  readonly faulty = signal<Field | undefined>(undefined, { equal: () => false });
  readonly start: Signal<Start>;
  private readonly values = new Map<unknown, WritableSignal<unknown>>();

  constructor(start: () => Start = () => ({})) {
    this.start = computed(start);
  }

  /** The value of a field, to be read and written. */
  of<V>(field: { start(from: Start): V }): WritableSignal<V> {
    const value = this.values.get(field) ?? signal<unknown>(untracked(() => field.start(this.start())));
    this.values.set(field, value);
    return value as WritableSignal<V>;
  }

  /** The areas that the field speaks of. */
  places(field: ReturnType<typeof areas | typeof device>): readonly Place[] {
    const places = field.places as (value: unknown, start: Start) => readonly Place[];
    return places(this.of<unknown>(field)(), this.start());
  }

  /** What must still be entered or put right, if anything. */
  check(fields: readonly Field[]): string | undefined {
    // A phone number stands high in a long form and is looked at last.
    const faulty = fields.find((field) => this.missing(field)) ?? fields.findLast((field) => this.wrong(field));
    this.faulty.set(faulty);
    return faulty && (this.missing(faulty) || this.wrong(faulty));
  }

  /** The same, from top to bottom: for forms whose fields depend on each other. */
  checkInOrder(fields: readonly Field[]): string | undefined {
    for (const field of fields) {
      const problem = this.check([field]);
      if (problem) return problem;
    }
    return undefined;
  }

  /** What is sent. An empty text is a value too; what was never touched is left out. */
  body(fields: readonly Field[]): Told {
    return Object.fromEntries(
      fields.map((field) => [field.key, this.sent(field)] as const).filter(([, value]) => value !== undefined),
    );
  }

  private sent(field: Field): Told[string] {
    return field.send(this.of<unknown>(field)() as never, this.start());
  }

  private missing(field: Field): string | undefined {
    const sent = this.sent(field);
    // the id of something chosen may be a number
    const entered = typeof sent === 'number' || !!sent?.length;
    return 'missing' in field && !entered ? field.missing : undefined;
  }

  private wrong(field: Field): string | undefined {
    return 'wrong' in field ? field.wrong(this.of<unknown>(field)() as never, this) : undefined;
  }
}
