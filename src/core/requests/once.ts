import { millisecondsOf, type Time } from '../texts/days';
import { listOf, type Reply, type Rows } from './api.service';

/** A try whose answer got lost: nobody knows whether it has arrived. */
export interface LostTry<E = unknown> {
  /** When it was sent, by the phone's clock. */
  at: number;
  /** What was entered then, followed by what was entered in the tries before it that got lost, too. */
  tried: readonly [E, ...E[]];
  goesOn?: boolean;
}

/**
 * Something that must not be there twice, in place of a request that is sent at once. If its answer gets lost, the next
 * try looks first whether it has arrived. What is new can be found only as it was sent: if the user has changed it
 * since, or no list can tell, the user is asked. A step needs no such question, since its record tells how far it is.
 */
export interface Once<T, E = unknown> {
  /** Of what is new, all that the user has entered. Times that the app adds itself don't belong to it. */
  entered?: E;
  /** The record, where one button serves several. */
  of?: unknown;
  /** Nothing when there is nothing to send after all: then no more is known than before. */
  send(): Promise<Reply<T> | undefined>;
  /** The answer that got lost, if it has arrived; nothing if it hasn't. */
  find?(lost: LostTry<E>): Promise<Reply<T> | undefined>;
  /** If this gets lost and is found, it is gone on with: it may have been changed since. */
  goesOn?: boolean;
}

/** What one button has sent without hearing of it. */
export class LostTries {
  private readonly lost = new Map<unknown, LostTry>();

  /** `sure` asks the user; nothing is sent, and nothing answered, without a yes. */
  async bring<T>(once: Once<T>, sure: () => Promise<boolean>): Promise<Reply<T> | undefined> {
    const { entered, of } = once;
    const lost = this.lost.get(of);
    const isSame = JSON.stringify(lost?.tried[0]) === JSON.stringify(entered);
    if (lost) {
      const canTell = once.find && (isSame || lost.goesOn);
      const found = canTell && (await once.find?.(lost));
      // A refusal without a status is the app's own: it has read that nothing more can be sent.
      const mayNotRead = found && !found.ok && found.refused && found.status !== 0;
      if (!canTell || mayNotRead) {
        if (!(await sure())) return undefined;
      } else if (found) {
        if (found.ok) this.lost.delete(of);
        return found;
      }
    }
    const at = lost && isSame ? lost.at : Date.now();
    const reply = await once.send();
    if (!reply) return undefined;
    if (reply.ok || reply.refused) this.lost.delete(of);
    else this.lost.set(of, { at, tried: [entered, ...(lost?.tried ?? [])], goesOn: once.goesOn });
    return reply;
  }
}

/** Between the phone's clock and that of a service. */
const GRACE = 60_000;

/** Among the newest records the one that a lost try has left: made since then, and the `same`. */
export async function madeSince<T extends { createTime?: Time }>(
  newest: Promise<Reply<Rows<T>>>,
  { at }: LostTry,
  same: (record: T) => boolean,
): Promise<Reply<T> | undefined> {
  const reply = await listOf(newest);
  if (!reply.ok) return reply;
  const found = reply.data.find((record) => momentOf(record.createTime) >= at - GRACE && same(record));
  return found && { ok: true, data: found };
}

/** Some services tell seconds, others milliseconds. */
function momentOf(time: Time): number {
  const value = millisecondsOf(time) ?? 0;
  return value < 1e11 ? value * 1000 : value;
}

/** The record, if it is as a lost step leaves it. */
export async function asLeft<T>(
  reading: Promise<Reply<T>>,
  isLeftSo: (now: NonNullable<T>) => boolean,
): Promise<Reply<T> | undefined> {
  const reply = await reading;
  return !reply.ok || (reply.data && isLeftSo(reply.data)) ? reply : undefined;
}

/**
 * That a record has been deleted: its service tells nothing of it any more. But it still tells of others: one that is
 * only out of order refuses these, too.
 */
export async function asGone(
  reading: Promise<Reply<unknown>>,
  readingOthers: Promise<Reply<unknown>>,
): Promise<Reply<null> | undefined> {
  const [reply, others] = await Promise.all([reading, readingOthers]);
  if (!others.ok) return others;
  if (!reply.ok && !reply.refused) return reply;
  return reply.ok && reply.data ? undefined : { ok: true, data: null };
}

/** Whether a record holds what was sent, by these of its fields; as services store it, who know no empty text. */
export function holds(record: object, sent: object, fields: readonly string[]): boolean {
  const valueOf = (of: object, field: string) => (of as Record<string, unknown>)[field];
  return fields.every((field) => isSame(valueOf(record, field), valueOf(sent, field)));
}

function isSame(stored: unknown, sent: unknown): boolean {
  const texts = [stored, sent].map((value) => `${value ?? ''}`.trim());
  // Times are sent as texts, and kept as numbers, mostly without their milliseconds.
  const isTime = texts.some((text) => /^\d{4}-\d\d-\d\dT/.test(text));
  return isTime ? Math.abs(momentOf(stored as Time) - momentOf(sent as Time)) < 1000 : texts[0] === texts[1];
}
