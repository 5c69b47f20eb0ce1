import type { Finding } from '../../components/finding/finding';
import { signal, type WritableSignal } from '@angular/core';
import { sameId } from '../../core/texts/texts';
import { CheckEntry, INCOMPLETE, type CheckContext, type CheckItemOption, type OptionResult } from './check-entry';

/** A node of a table. Contains nodes (`items`) or entries (`itemOptions`). */
export interface CheckItem {
  id: number | string;
  name?: string;
  /** The school's own note. Only first-level nodes have one. */
  note?: string | null;
  /** With "NO", the note is optional. */
  isSelfCheck?: string | null;
  code?: string;
  items?: readonly CheckItem[] | null;
  itemOptions?: readonly CheckItemOption[] | null;
}

/** The answers to a table, as they are saved and submitted. */
export interface LedgerSubmission {
  unPassedNum: number;
  checkItems: {
    checkItemId1: number | string;
    checkItemCode1?: string;
    note: string;
    checkResults: OptionResult[];
  }[];
}

/** A first-level node of a table, with all entries below it. */
export interface CheckPart {
  id: number | string;
  title: string;
  code?: string;
  note: WritableSignal<string>;
  needsNote: boolean;
  groups: readonly CheckGroup[];
}

interface CheckGroup {
  /** The names of the nodes between the part and the entries, joined by " / ". */
  title: string;
  entries: readonly CheckEntry[];
}

const MAX_LEVEL = 3;

/** A table with the user's answers. */
export class CheckTable {
  /** The entry or part to scroll to. Setting the same value again scrolls again. */
  readonly scrollTarget = signal<CheckEntry | CheckPart | undefined>(undefined, { equal: () => false });
  private problemAt?: CheckEntry | CheckPart;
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

  /** Returns the first problem that prevents the submission. */
  check(): string | undefined {
    for (const part of this.parts) {
      const entry = part.groups.flatMap(({ entries }) => entries).find((one) => one.problem());
      const problem = entry ? entry.problem() : part.needsNote && !part.note() ? INCOMPLETE : undefined;
      if (!problem) continue;
      this.problemAt = entry ?? part;
      return problem;
    }
    return undefined;
  }

  /** Scrolls to the problem that the last `check` has found. */
  scrollToProblem(): void {
    this.scrollTarget.set(this.problemAt);
  }

  /** Returns the dangers. Their files may still be uploading. */
  findings(): Finding[] {
    return this.entries.flatMap((entry) => entry.danger() ?? []);
  }

  /** Returns the input as text, to detect changes. Files that are still uploading count, too. */
  snapshot(): string {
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

  /** Copies the failed entries for corrections. `apply` copies the corrections back. */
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

  apply(copy: CheckTable): void {
    for (const { id, note } of copy.parts) this.parts.find((part) => sameId(part.id, id))?.note.set(note());
    for (const entry of copy.entries) this.entries.find(({ id }) => sameId(id, entry.id))?.apply(entry);
  }
}

/** Whether the service has saved the answers, perhaps in other formats. */
export function isSaved(answers: LedgerSubmission, items: readonly CheckItem[]): boolean {
  const text = (_: string, value: unknown) => (value && typeof value === 'object' ? value : `${value ?? ''}`.trim());
  const saved = CheckTable.of(items, { mayReportDanger: false, areaNames: () => undefined }).answers();
  return JSON.stringify(saved, text) === JSON.stringify(answers, text);
}

/** Returns the entries below a node, in one group for each node with entries. */
function groupsOf(node: CheckItem, context: CheckContext, title = '', level = 1): CheckGroup[] {
  if (node.items && level < MAX_LEVEL) {
    return node.items.flatMap((below) =>
      groupsOf(below, context, [title, below.name].filter(Boolean).join(' / '), level + 1),
    );
  }
  const entries = (node.itemOptions ?? []).map((option) => new CheckEntry(option, context));
  return entries.length ? [{ title, entries }] : [];
}
