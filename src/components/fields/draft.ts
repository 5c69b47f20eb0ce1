import { computed, signal, untracked, type Signal, type WritableSignal } from '@angular/core';
import type { Place } from '../../core/school/equipment.service';
import type { Field, Start, RecordData, areas, device } from './field';

/** The values that the user enters into an `app-field-form`. */
export class Draft {
  /**
   * The missing or invalid field that the last check found. Effects that read this signal run after every check, even
   * if the field is the same.
   */
  readonly invalidField = signal<Field | undefined>(undefined, { equal: () => false });
  readonly start: Signal<Start>;
  private readonly entries = new Map<unknown, { start: unknown; value: WritableSignal<unknown> }>();

  constructor(start: () => Start = () => ({})) {
    this.start = computed(start);
  }

  of<V>(field: { start(from: Start): V }): WritableSignal<V> {
    let entry = this.entries.get(field);
    if (!entry) {
      const start = untracked(() => field.start(this.start()));
      entry = { start, value: signal<unknown>(start) };
      this.entries.set(field, entry);
    }
    return entry.value as WritableSignal<V>;
  }

  /** Whether the user has entered anything. */
  hasInput(): boolean {
    return [...this.entries.values()].some(({ start, value }) => value() !== start);
  }

  /** Returns the chosen areas. For a device field, returns the area of the device, or else the preselected area. */
  places(field: ReturnType<typeof areas | typeof device>): readonly Place[] {
    const places = field.places as (value: unknown, start: Start) => readonly Place[];
    return places(this.of<unknown>(field)(), this.start());
  }

  /** Returns the message for a missing field, or else for an invalid one. */
  check(fields: readonly Field[]): string | undefined {
    // Reports the last invalid field. In the repair form, the amount matters more than the phone number above it.
    const invalid = fields.find((field) => this.missing(field)) ?? fields.findLast((field) => this.wrong(field));
    this.invalidField.set(invalid);
    return invalid && (this.missing(invalid) || this.wrong(invalid));
  }

  /** Returns the message for the first missing or invalid field. */
  checkInOrder(fields: readonly Field[]): string | undefined {
    for (const field of fields) {
      const problem = this.check([field]);
      if (problem) return problem;
    }
    return undefined;
  }

  /** Returns the request body, without the fields whose `send` returns undefined. */
  body(fields: readonly Field[]): RecordData {
    return Object.fromEntries(
      fields.map((field) => [field.key, this.toSend(field)] as const).filter(([, value]) => value !== undefined),
    );
  }

  private toSend(field: Field): RecordData[string] {
    return field.send(this.of<unknown>(field)() as never, this.start());
  }

  private missing(field: Field): string | undefined {
    const sent = this.toSend(field);
    // Ids and times can be numbers, which have no `length`.
    const entered = typeof sent === 'number' || !!sent?.length;
    return 'missing' in field && !entered ? field.missing : undefined;
  }

  private wrong(field: Field): string | undefined {
    return 'wrong' in field ? field.wrong(this.of<unknown>(field)() as never, this) : undefined;
  }
}
