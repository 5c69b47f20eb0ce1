import type { Time } from '../texts/days';
import { millisecondsOf } from '../texts/times';
import { catchErrors, isSessionOver, listOf, refusedBecause, type Reply, type Rows } from './api.service';

/** A summary of the lost attempts to send a request. */
export interface LostAttempt<E = unknown> {
  /** The phone's time of the first attempt. */
  sentAt: number;
  /**
   * What the user had entered in each attempt that may have taken effect, latest first. `find` looks for the first
   * entry. If the same content is about to be sent again, this entry comes first.
   */
  contents: readonly [E, ...E[]];
  failure: Failure;
  /** Whether the phone was online during any of the attempts. If not, nothing was sent. */
  wasOnline: boolean;
}

type Failure = Extract<Reply<never>, { ok: false }>;

/**
 * A request that must take effect only once. If its reply was lost, the next attempt first calls `find`:
 * - `find` succeeds: nothing is sent. If the form has changed since, the user is asked whether to send it, too.
 * - `find` returns undefined: the request is sent again.
 * - The service refuses `find`, or there is none: the user is asked whether to send again, unless the phone was
 *   offline.
 * - `find` fails in another way: nothing is sent.
 *
 * `find` may compare only some fields. So if the form has changed between the attempts, `find` looks for both versions.
 * If it returns the same record for both, the user is asked whether to send again.
 */
export interface Once<T, E = unknown> {
  /** What the user has entered, without times that the app adds. Only for new records and drafts. */
  content?: E;
  /** Identifies the record, if one button sends requests for several records. */
  key?: unknown;
  /** Resolves with undefined if there is nothing to send after all. */
  send(): Promise<Reply<T> | undefined>;
  /**
   * Finds out whether the lost attempt has taken effect. Resolves with undefined if the request must be sent again.
   */
  find?(lost: LostAttempt<E>): Promise<Reply<T> | undefined>;
  /**
   * Whether sending the request several times stores only one record. If so, the user isn't asked about a changed form.
   * Instead, `find` must return undefined if that form is still to be sent.
   */
  isUnique?: boolean;
}

/** Remembers the lost attempts of one button. */
export class LostAttempts {
  private readonly lost = new Map<unknown, LostAttempt>();

  /**
   * Sends a request, unless a lost attempt has already taken effect. `ask` asks the user whether to send again, and
   * resolves with undefined if the user has left the page.
   */
  async sendOnce<T>(once: Once<T>, ask: () => Promise<boolean | undefined>): Promise<Reply<T> | undefined> {
    const { content, key, isUnique } = once;
    const lost = this.lost.get(key);
    let mustAsk: boolean | undefined;
    if (lost) {
      const { found, mayBeOther } = await findAttempt(once, lost);
      // A refusal with status 0 comes from `find` itself, not from the service.
      const isFindRefused = found && !found.ok && found.refused && found.status !== 0;
      const canFind = once.find && !isFindRefused;
      mustAsk = canFind ? mayBeOther : lost.wasOnline;
      if (mustAsk) {
        const isSure = await ask();
        if (!isSure) return isSure === undefined ? lost.failure : undefined;
      } else if (canFind && found) {
        if (found.ok) this.lost.delete(key);
        return found;
      }
    }
    const sentAt = lost?.sentAt ?? Date.now();
    const wasOnline = lost?.wasOnline || navigator.onLine;
    const reply = await catchErrors(() => once.send());
    if (!reply) return undefined;
    if (reply.ok || reply.refused) this.lost.delete(key);
    else if (!isSessionOver(reply)) {
      // The latest attempt had no effect, or else the user was asked.
      const earlier = lost?.contents.slice(mustAsk || isUnique ? 0 : 1) ?? [];
      this.lost.set(key, { sentAt, contents: [content, ...earlier], failure: reply, wasOnline });
    }
    return reply;
  }
}

/**
 * Looks for the record that a lost attempt has stored: first for one with the present content, then for the latest one
 * with other content. `mayBeOther` is true if the record found may have other content than the form.
 */
async function findAttempt<T>(once: Once<T>, lost: LostAttempt) {
  const isSame = (sent: unknown) => once.isUnique || JSON.stringify(sent) === JSON.stringify(once.content);
  const find = async (sent: unknown) => once.find?.({ ...lost, contents: [sent, ...lost.contents] });
  const others = lost.contents.filter((sent) => !isSame(sent));
  const same = others.length < lost.contents.length ? await find(once.content) : undefined;
  const mustFindOther = same ? others.length > 0 : !isSame(lost.contents[0]);
  const other = mustFindOther ? await find(others[0]) : undefined;
  const found = other?.ok ? (same ?? other) : (other ?? same);
  return { found, mayBeOther: other?.ok && JSON.stringify(found) === JSON.stringify(other) };
}

const CLOCK_TOLERANCE_MS = 60_000;

/**
 * Finds the record that a lost attempt has created, among the `newest` records. It can't be older than the attempt, and
 * `matches` must be true.
 */
export async function findCreated<T extends { createTime?: Time }, E>(
  newest: Promise<Reply<Rows<T>>>,
  { sentAt, contents: [sent] }: LostAttempt<E>,
  matches: (record: T, sent: E) => boolean,
): Promise<Reply<T> | undefined> {
  const reply = await listOf(newest);
  if (!reply.ok) return reply;
  const found = reply.data.find(
    (record) => epochMs(record.createTime) >= sentAt - CLOCK_TOLERANCE_MS && matches(record, sent),
  );
  return found && { ok: true, data: found };
}

/** Some services send seconds, others milliseconds. */
function epochMs(time: Time): number {
  const value = millisecondsOf(time);
  return value < 1e11 ? value * 1000 : value;
}

/** The reply if the record has changed since the user saw it. Nothing is sent then. */
export const RECORD_CHANGED = refusedBecause('该上报已有新的进展，请查看');

/**
 * Finds out whether a lost attempt has changed a record. Resolves with undefined if the record is missing or `matches`
 * is false.
 */
export async function findChanged<T>(
  record: Promise<Reply<T>>,
  matches: (now: NonNullable<T>) => boolean,
): Promise<Reply<T> | undefined> {
  const reply = await record;
  return !reply.ok || (reply.data && matches(reply.data)) ? reply : undefined;
}

/**
 * Finds out whether a lost attempt has deleted `record`: the service then doesn't return it. `otherRecords` must
 * succeed, because a broken service wouldn't return the record either. Resolves with undefined if the record still
 * exists.
 */
export async function findDeleted(
  record: Promise<Reply<unknown>>,
  otherRecords: Promise<Reply<unknown>>,
): Promise<Reply<null> | undefined> {
  const [reply, others] = await Promise.all([record, otherRecords]);
  if (!others.ok) return others;
  if (!reply.ok && !reply.refused) return reply;
  return reply.ok && reply.data ? undefined : { ok: true, data: null };
}

/**
 * Whether `record` has the same values as `sent` in these fields. Empty and missing values are the same, because
 * services don't store empty texts.
 */
export function hasSameValues(record: object, sent: object, fields: readonly string[]): boolean {
  const valueOf = (of: object, field: string) => (of as Record<string, unknown>)[field];
  return fields.every((field) => isSameValue(valueOf(record, field), valueOf(sent, field)));
}

const TIME_TEXT = /^\d{4}([-/]\d\d?){2}[T ]\d\d?:[\d:.]+(Z|[+-]\d\d:?\d\d)?$/;

function isSameValue(stored: unknown, sent: unknown): boolean {
  const texts = [stored, sent].map((value) => `${value ?? ''}`.trim());
  // Services may return times in another format, mostly without milliseconds, or as numbers.
  const others = texts.filter((text) => !TIME_TEXT.test(text));
  const areTimes = others.length === 0 || (others.length === 1 && /^\d{9,}$/.test(others[0]!));
  return texts[0] === texts[1] || (areTimes && Math.abs(epochMs(stored as Time) - epochMs(sent as Time)) < 1000);
}
