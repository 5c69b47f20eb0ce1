import type { Time } from '../texts/days';
import { millisecondsOf } from '../texts/times';
import { listOf, type Reply, type Rows } from './api.service';

/** An attempt whose answer got lost: it may have arrived. */
export interface LostTry<E = unknown> {
  /** When it was sent, by the phone's clock. */
  at: number;
  /** What was entered then, followed by what was entered in the attempts before it that got lost, too. */
  tried: readonly [E, ...E[]];
  failure: Failure;
  /** Whether the phone was online at one of the attempts: otherwise nothing was sent. */
  wasOnline: boolean;
}

type Failure = Extract<Reply<never>, { ok: false }>;

/**
 * A request whose effect must not be there twice. If its answer gets lost, the next attempt first looks whether the lost
 * one has arrived, and sends nothing if it has. The user is asked only if the form has changed since, or if no list can
 * tell and the phone was online. A step needs no such question, since its record tells how far it is.
 */
export interface Once<T, E = unknown> {
  /** All that the user has entered for a new record. Times that the app adds itself don't belong to it. */
  entered?: E;
  /** The record, where one button serves several. */
  of?: unknown;
  /** Answers undefined when there is nothing to send after all: then no more is known than before. */
  send(): Promise<Reply<T> | undefined>;
  /** Reads what the lost attempt has left, as it was sent then; undefined if it hasn't arrived. */
  find?(lost: LostTry<E>): Promise<Reply<T> | undefined>;
  /** Whether there can be only one such record: then `find` compares it with the present form, and nobody is asked. */
  single?: boolean;
}

/** The attempts of one button whose answers got lost. */
export class LostTries {
  private readonly lost = new Map<unknown, LostTry>();

  /** Sends unless a lost attempt has arrived. `ask` answers undefined when the user has left and can't be asked. */
  async bring<T>(once: Once<T>, ask: () => Promise<boolean | undefined>): Promise<Reply<T> | undefined> {
    const { entered, of, single } = once;
    const lost = this.lost.get(of);
    const isSame = JSON.stringify(lost?.tried[0]) === JSON.stringify(entered);
    if (lost) {
      const found = await once.find?.(lost);
      // A refusal without a status is the app's own: it has read that nothing more can be sent.
      const mayNotRead = found && !found.ok && found.refused && found.status !== 0;
      const canTell = once.find && !mayNotRead;
      const mustAsk = canTell ? found?.ok && !isSame && !single : lost.wasOnline;
      if (mustAsk) {
        const isSure = await ask();
        if (!isSure) return isSure === undefined ? lost.failure : undefined;
      } else if (canTell && found) {
        if (found.ok) this.lost.delete(of);
        return found;
      }
    }
    const at = lost && isSame ? lost.at : Date.now();
    const wasOnline = lost?.wasOnline || navigator.onLine;
    const reply = await once.send();
    if (!reply) return undefined;
    if (reply.ok || reply.refused) this.lost.delete(of);
    else this.lost.set(of, { at, tried: [entered, ...(lost?.tried ?? [])], failure: reply, wasOnline });
    return reply;
  }
}

/** How far the phone's clock may be ahead of a service's. */
const CLOCK_TOLERANCE_MS = 60_000;

/** Finds the record that a lost attempt has made: among the newest, one made since then that `isSame` as what was sent. */
export async function madeSince<T extends { createTime?: Time }, E>(
  newest: Promise<Reply<Rows<T>>>,
  { at, tried: [sent] }: LostTry<E>,
  isSame: (record: T, sent: E) => boolean,
): Promise<Reply<T> | undefined> {
  const reply = await listOf(newest);
  if (!reply.ok) return reply;
  const found = reply.data.find(
    (record) => momentOf(record.createTime) >= at - CLOCK_TOLERANCE_MS && isSame(record, sent),
  );
  return found && { ok: true, data: found };
}

/** Some services tell seconds, others milliseconds. */
function momentOf(time: Time): number {
  const value = millisecondsOf(time);
  return value < 1e11 ? value * 1000 : value;
}

/** Nothing is sent: the record is no longer as the user saw it. */
export const MOVED_ON = { ok: false, refused: true, status: 0, message: '该上报已有新的进展，请查看' } as const;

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
  // Services may keep a time in another form than it was sent in, mostly without its milliseconds.
  const isTime = texts.some((text) => /^\d{4}-\d\d-\d\d[T ]\d\d:/.test(text));
  return texts[0] === texts[1] || (isTime && Math.abs(momentOf(stored as Time) - momentOf(sent as Time)) < 1000);
}
