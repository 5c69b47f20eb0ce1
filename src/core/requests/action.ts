import { DestroyRef, inject, signal, type Signal } from '@angular/core';
import { UtilService } from '../dialogs/util.service';
import { NOT_SENT, Page } from '../navigation/page';
import type { Reply } from './api.service';
import { LostTries, type Once } from './once';
import { Sent, type Changes } from './sent';

export interface Action<A extends unknown[]> {
  /** Sends, unless it is on its way already. */
  run(...args: A): Promise<void>;
  /** From the tap until it has failed, or until a success that keeps the page open is dealt with. */
  readonly busy: Signal<boolean>;
}

/**
 * One request behind a button: a cover while it runs, the message when it fails, nothing on a second tap.
 * What the page still uploads arrives first. When `done` closes the page, the button stays dead.
 * Who wants to leave meanwhile is asked first, and then hears of nothing but a failure.
 * The request answers undefined when there is nothing to send yet, and a `Once` for what must not be there twice.
 * A question to the user belongs before `run`, or into a request without a cover, which would lie over it.
 */
export function action<A extends unknown[], T>(
  request: (...args: A) => Promise<Reply<T> | Once<T> | undefined> | Once<T> | undefined,
  options: {
    /** What must still be entered or put right, if anything. Files on their way count as entered. */
    lacks?: (...args: A) => string | undefined;
    /** Instead of the toast with what it lacks. */
    warn?: (lack: string) => unknown;
    /** Text of the cover; null for none. */
    cover?: string | null | ((...args: A) => string);
    /** It only asks for something, or is a trifle: who has left the page hears no more of it. */
    passing?: true;
    /**
     * The apps whose records the request may change. Their lists and counters are reloaded after every reply: a refused
     * record has changed meanwhile, and a request whose reply was lost may have arrived.
     */
    changes?: Changes | ((...args: A) => Changes);
    /** What a success means elsewhere: it happens also when nobody has waited here. */
    entails?: (data: T, ...args: A) => void;
    done?: (data: T, ...args: A) => unknown;
    /** Instead of the toast with the failure's message. */
    failed?: (reply: Extract<Reply<T>, { ok: false }>, ...args: A) => unknown;
  } = {},
): Action<A> {
  const util = inject(UtilService);
  const sent = inject(Sent);
  const page = inject(Page, { optional: true });
  const busy = signal(false);
  const lost = new LostTries();
  const { warn = (lack: string) => util.presentToast(lack) } = options;
  let uncover: (() => void) | undefined;
  let destroyed = false;
  inject(DestroyRef).onDestroy(() => {
    destroyed = true;
    uncover?.();
  });
  const isGone = () => destroyed || page?.open() === false;

  function leave(...args: A): void {
    const cover = typeof options.cover === 'function' ? options.cover(...args) : options.cover;
    if (cover === null) return;
    uncover = util.presentLoading(cover);
    page?.sending.set(cover || '提交中');
  }

  function arrived(): void {
    uncover?.();
    if (options.cover !== null) page?.sending.set('');
  }

  /** Asks without the cover, which would lie over the question; undefined once the user has left the page. */
  async function askToRepeat(...args: A): Promise<boolean | undefined> {
    arrived();
    const isSure = !isGone() && (await util.ask({ message: '上次可能已经提交成功，确定再次提交？', cancel: '取消' }));
    if (isGone()) return undefined;
    if (isSure) leave(...args);
    return isSure;
  }

  async function run(...args: A): Promise<void> {
    if (busy() || page?.leaving() || isGone()) return;
    busy.set(true);
    util.dismissToast();
    try {
      const lacks = () => options.lacks?.(...args);
      if (options.cover !== null && page?.beforeSending.size) {
        page.sending.set(NOT_SENT);
        if (!(await page.readyToSend(lacks, warn)) || isGone()) return;
      } else {
        const lack = lacks();
        if (lack) return void warn(lack);
      }
      const asked = request(...args);
      if (!asked) return;
      leave(...args);
      const answer = await asked;
      const reply = answer && 'send' in answer ? await lost.bring(answer, () => askToRepeat(...args)) : answer;
      if (reply?.ok) options.entails?.(reply.data, ...args);
      const { changes } = options;
      if (reply && changes) {
        const isNew = !!answer && 'entered' in answer;
        sent.publish(typeof changes === 'function' ? changes(...args) : changes, { by: page, isNew });
      }
      arrived();
      if (!reply) return;
      if (isGone()) {
        if (reply.ok || !reply.message || options.passing) return;
        util.presentToast(`刚才的内容可能没有提交成功：${reply.message}`);
      } else if (reply.ok) await options.done?.(reply.data, ...args);
      else if (options.failed) await options.failed(reply, ...args);
      else util.presentToast(reply.message);
    } finally {
      arrived();
      if (!page?.leaving()) busy.set(false);
    }
  }
  return { run, busy: busy.asReadonly() };
}
