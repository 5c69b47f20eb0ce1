import type { Finding } from '../../components/finding/finding';
import { signal, type WritableSignal } from '@angular/core';
import { CheckEntry, INCOMPLETE, type CheckContext, type CheckItemOption, type OptionResult } from './check-entry';

/** A node of a table, as its service sends it: it has further nodes below it, or items. */
export interface CheckItem {
  id: number | string;
  name?: string;
  /** On the first level: what the school says of its own check, and whether it has to say something. */
  note?: string | null;
  isSelfCheck?: string | null;
  code?: string;
  items?: readonly CheckItem[] | null;
  itemOptions?: readonly CheckItemOption[] | null;
}

/** The answers to a table, as they are kept and handed in. */
export interface LedgerSubmission {
  unPassedNum: number;
  checkItems: {
    checkItemId1: number | string;
    checkItemCode1?: string;
    note: string;
    checkResults: OptionResult[];
  }[];
}

/** A node of the first level, with its items in the order in which they are read. */
export interface CheckPart {
  id: number | string;
  title: string;
  code?: string;
  note: WritableSignal<string>;
  needsNote: boolean;
  groups: readonly CheckGroup[];
}

interface CheckGroup {
  /** The titles of the nodes between, from above. */
  title: string;
  entries: readonly CheckEntry[];
}

const LEVELS = 3;

/** A table while it is filled in. The page that fills it in shares it with those that sum it up and review it. */
export class CheckTable {
  /** What is to be brought into sight; it counts anew each time. */
  readonly wanted = signal<CheckEntry | CheckPart | undefined>(undefined, { equal: () => false });
  private faulty?: CheckEntry | CheckPart;
  readonly entries: readonly CheckEntry[];

  constructor(readonly parts: readonly CheckPart[]) {
    this.entries = parts.flatMap(({ groups }) => groups.flatMap(({ entries }) => entries));
  }

  static of(items: readonly CheckItem[], context: CheckContext): CheckTable {
    return new CheckTable(
      items.map((item) => ({
        id: item.id,
        title: item.name ?? '',
        code: item.code,
        note: signal(item.note ?? ''),
        needsNote: (item.isSelfCheck || 'YES') === 'YES',
        groups: groupsOf(item, context),
      })),
    );
  }

  failed(): CheckEntry[] {
    return this.entries.filter((entry) => entry.failed());
  }

  /** What must still be entered or put right, if anything. */
  check(): string | undefined {
    for (const part of this.parts) {
      const entry = part.groups.flatMap(({ entries }) => entries).find((one) => one.problem());
      const problem = entry ? entry.problem() : part.needsNote && !part.note() ? INCOMPLETE : undefined;
      if (!problem) continue;
      this.faulty = entry ?? part;
      return problem;
    }
    return undefined;
  }

  /** Brings into sight what the last check has found. */
  showFaulty(): void {
    this.wanted.set(this.faulty);
  }

  /** What is on its way with the dangers. */
  findings(): Finding[] {
    return this.entries.flatMap((entry) => entry.danger() ?? []);
  }

  /** All that was entered, to be compared with what it was before. */
  state(): string {
    return JSON.stringify([
      this.answers(),
      this.findings().map(({ photos, voice }) => [photos(), voice()].map(({ length }) => length)),
    ]);
  }

  answers(): LedgerSubmission {
    const checkItems = this.parts.map(({ id, code, note, groups }) => ({
      checkItemId1: id,
      checkItemCode1: code,
      note: note(),
      checkResults: groups.flatMap(({ entries }) => entries.flatMap((entry) => entry.result() ?? [])),
    }));
    return {
      unPassedNum: this.failed().length,
      checkItems: checkItems.filter(({ note, checkResults }) => note || checkResults.length),
    };
  }

  /** A copy of what has failed, to be corrected apart; `take` brings it back. */
  copyFailed(): CheckTable {
    const parts = this.parts.map((part) => ({
      ...part,
      note: signal(part.note()),
      groups: part.groups
        .map(({ title, entries }) => ({
          title,
          entries: entries.filter((entry) => entry.failed()).map((entry) => entry.copy()),
        }))
        .filter(({ entries }) => entries.length),
    }));
    return new CheckTable(parts.filter(({ groups }) => groups.length));
  }

  take(copy: CheckTable): void {
    for (const { id, note } of copy.parts) this.parts.find((part) => part.id === id)?.note.set(note());
    for (const entry of copy.entries) this.entries.find(({ id }) => id === entry.id)?.take(entry);
  }
}

/** Whether these are the answers that the service keeps, whatever it makes of numbers and of what is empty. */
export function isKept(answers: LedgerSubmission, items: readonly CheckItem[]): boolean {
  const text = (_: string, value: unknown) => (value && typeof value === 'object' ? value : `${value ?? ''}`.trim());
  const kept = CheckTable.of(items, { mayRaise: false, areaNames: () => undefined }).answers();
  return JSON.stringify(kept, text) === JSON.stringify(answers, text);
}

/** An item hangs at any level; a node with a list of nodes, even an empty one, has no items of its own. */
function groupsOf(node: CheckItem, context: CheckContext, title = '', level = 1): CheckGroup[] {
  if (node.items && level < LEVELS) {
    return node.items.flatMap((below) =>
      groupsOf(below, context, [title, below.name].filter(Boolean).join(' / '), level + 1),
    );
  }
  const entries = (node.itemOptions ?? []).map((option) => new CheckEntry(option, context));
  return entries.length ? [{ title, entries }] : [];
}
