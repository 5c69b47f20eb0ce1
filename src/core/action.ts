import { DestroyRef, inject, signal, type Signal } from '@angular/core';
import type { Reply } from './api.service';
import { NOT_SENT, Page } from './page';
import { UtilService } from './util.service';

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
 * `entails` is what a success means elsewhere: it happens also when nobody has waited here.
 * The request answers undefined when there is nothing to send yet.
 */
export function action<A extends unknown[], T>(
  request: (...args: A) => Promise<Reply<T> | undefined> | undefined,
  options: {
    /** Text of the cover; null for none. */
    cover?: string | null;
    entails?: (data: T, ...args: A) => void;
    done?: (data: T, ...args: A) => unknown;
    /** Instead of the toast with the failure's message. */
    failed?: (reply: Extract<Reply<T>, { ok: false }>, ...args: A) => unknown;
  } = {},
): Action<A> {
  const util = inject(UtilService);
  const page = inject(Page, { optional: true });
  const busy = signal(false);
  let uncover: (() => void) | undefined;
  let destroyed = false;
  inject(DestroyRef).onDestroy(() => {
    destroyed = true;
    uncover?.();
  });
  const isGone = () => destroyed || page?.open() === false;

  function arrived(): void {
    uncover?.();
    if (options.cover !== null) page?.sending.set('');
  }

  async function run(...args: A): Promise<void> {
    if (busy() || page?.leaving || isGone()) return;
    busy.set(true);
    util.dismissToast();
    try {
      if (options.cover !== null && page?.beforeSending.size) {
        page.sending.set(NOT_SENT);
        if (!(await page.readyToSend()) || isGone()) return;
      }
      const sent = request(...args);
      if (!sent) return;
      if (options.cover !== null) {
        uncover = util.presentLoading(options.cover);
        page?.sending.set(options.cover || '加载中');
      }
      const reply = await sent;
      if (reply?.ok) options.entails?.(reply.data, ...args);
      arrived();
      const gone = isGone();
      if (!reply || (gone && reply.ok)) return;
      if (reply.ok) await options.done?.(reply.data, ...args);
      else if (options.failed && !gone) await options.failed(reply, ...args);
      else util.presentToast(reply.message);
    } finally {
      arrived();
      if (!page?.leaving) busy.set(false);
    }
  }
  return { run, busy: busy.asReadonly() };
}
