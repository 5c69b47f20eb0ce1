import { signal, type WritableSignal } from '@angular/core';
import { mergeTexts, type Finding } from '../../components/finding/finding';
import type { Reply } from '../../core/requests/api.service';
import { mergeChanges, type Entries } from '../../core/requests/merge-changes';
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
  /** The `snapshot` of the saved answers, as last read or sent. In a copy, of the answers before the corrections. */
  private saved: Entries<string>;
  /** The `snapshot` of the last request. If the reply was lost, the service may have saved these answers. */
  private sent?: Entries<string>;

  constructor(
    readonly parts: readonly CheckPart[],
    private readonly context: CheckContext,
  ) {
    this.entries = parts.flatMap(({ groups }) => groups.flatMap(({ entries }) => entries));
    this.saved = this.snapshot();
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
      context,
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

  /** Whether the user has changed anything since the answers were last read or saved. */
  hasChanges(): boolean {
    return [...this.snapshot()].some(([key, text]) => text !== this.saved.get(key));
  }

  /**
   * Takes over the answers that colleagues have saved. If the user has changed the same answer, only adds the colleague's
   * danger. The notes keep what both have written.
   */
  merge(items: readonly CheckItem[]): void {
    const now = CheckTable.of(items, this.context);
    const mine = this.snapshot();
    const merged = mergeChanges(now.saved, { original: this.saved, mine, sentVersions: this.sent && [this.sent] });
    // If a lost attempt was stored, the user knows the stored version.
    const original = (key: string) => (this.sent?.get(key) === now.saved.get(key) ? this.sent : this.saved)?.get(key);
    for (const [{ note }, part] of pair(this.parts, now.parts)) {
      note.set(mergeTexts(part.note(), { original: original(noteKey(part)), mine: note() }));
    }
    for (const [own, entry] of pair(this.entries, now.entries)) {
      const key = `${entry.id}`;
      if (merged.get(key) !== mine.get(key)) own.apply(entry);
      else {
        const [result] = JSON.parse(original(key) ?? '[]') as [OptionResult?];
        own.mergeDanger(entry, result);
      }
    }
    this.saved = now.saved;
    this.sent = undefined;
  }

  /** Sends the answers with `request`, and remembers them for the next `merge`. */
  async send<T>(request: (answers: LedgerSubmission) => Promise<Reply<T>>): Promise<Reply<T>> {
    const sent = (this.sent = this.snapshot());
    const reply = await request(this.answers());
    if (reply.ok) this.saved = sent;
    return reply;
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
    return new CheckTable(
      parts.filter(({ groups }) => groups.length),
      this.context,
    );
  }

  /** Copies the notes and answers from another version of this table. */
  apply(from: CheckTable): void {
    for (const [own, part] of pair(this.parts, from.parts)) own.note.set(part.note());
    for (const [own, entry] of pair(this.entries, from.entries)) own.apply(entry);
  }

  /**
   * Returns each note and answer as text, to detect changes. The service may return answers in other formats, which have
   * the same text. Files that are still uploading count, too.
   */
  private snapshot(): Entries<string> {
    const toText = (_: string, value: unknown) =>
      value && typeof value === 'object' ? value : `${value ?? ''}`.trim();
    return new Map([
      ...this.parts.map((part) => [noteKey(part), part.note().trim()] as const),
      ...this.entries.map((entry) => {
        const { photos, voice } = entry.danger() ?? {};
        return [`${entry.id}`, JSON.stringify([entry.result(), photos?.().length, voice?.().length], toText)] as const;
      }),
    ]);
  }
}

/** Pairs each item of a table with the same item in another version of the table. */
function pair<T extends { id: number | string }>(items: readonly T[], others: readonly T[]) {
  const byId = new Map(others.map((other) => [`${other.id}`, other]));
  return items.flatMap((item) => [byId.get(`${item.id}`) ?? []].flat().map((other) => [item, other] as const));
}

const noteKey = ({ id }: CheckPart) => `note of ${id}`;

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
