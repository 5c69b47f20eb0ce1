import { DestroyRef, inject, signal, type Signal } from '@angular/core';
import { SIGNED_ELSEWHERE, UtilService } from '../dialogs/util.service';
import { NOT_SENT, Page } from '../navigation/page';
import { catchErrors, isSessionOver, type Reply } from './api.service';
import { LostAttempts, type Once } from './once';
import { RecordChanges, type ChangedApps } from './record-changes';

export interface Action<A extends unknown[]> {
  /** Sends the request. Does nothing while `busy` is true. */
  run(...args: A): Promise<void>;
  /** Whether `run` is in progress. Stays true if the page is about to close, so that nothing is sent twice. */
  readonly busy: Signal<boolean>;
}

/**
 * Creates the action of a button that sends a request. During the request, a cover lies over the page. A toast shows
 * failures.
 *
 * `run` first waits for the page's uploads. If the user goes back during the request, the app asks whether to leave.
 * Users who have left are told only about failures.
 *
 * `request` returns undefined if there is nothing to send, and a `Once` if the request must take effect only once. If
 * the user must confirm the action, ask before calling `run`, because the cover would hide the question.
 */
export function action<A extends unknown[], T>(
  request: (...args: A) => Promise<Reply<T> | Once<T> | undefined> | Once<T> | undefined,
  options: {
    /**
     * Returns what the user must still enter or correct. Also called before the uploads are finished, so it must accept
     * files that are still uploading.
     */
    validate?: (...args: A) => string | undefined;
    /** Shows the problem that `validate` returned, by default in a toast. */
    warn?: (problem: string) => unknown;
    /**
     * The text of the cover. If null, the request runs in the background: it doesn't wait for uploads, and the user can
     * leave without a question.
     */
    cover?: string | null | ((...args: A) => string);
    /** Shows no failures once the user has left the page, because they no longer matter. */
    silentAfterLeaving?: true;
    /**
     * The apps whose records the request may change. Their lists and counters reload even after a failure, because the
     * records may have changed anyway.
     */
    changes?: ChangedApps | ((...args: A) => ChangedApps);
    /** Runs after every success, even if the user has left the page. */
    afterSuccess?: (data: T, ...args: A) => void;
    /** Runs after a success if the user is still on the page. */
    done?: (data: T, ...args: A) => unknown;
    /**
     * Runs after a failure if the user is still on the page. By default, a toast shows the message. After the end of the
     * session, a toast always tells the user so.
     */
    failed?: (reply: Extract<Reply<T>, { ok: false }>, ...args: A) => unknown;
  } = {},
): Action<A> {
  const util = inject(UtilService);
  const recordChanges = inject(RecordChanges);
  const page = inject(Page, { optional: true });
  const busy = signal(false);
  const lostAttempts = new LostAttempts();
  const { warn = (problem: string) => util.presentToast(problem) } = options;
  let uncover: (() => void) | undefined;
  let destroyed = false;
  inject(DestroyRef).onDestroy(() => {
    destroyed = true;
    uncover?.();
  });
  const hasLeft = () => destroyed || page?.isOpen() === false;

  function showCover(...args: A): void {
    const cover = typeof options.cover === 'function' ? options.cover(...args) : options.cover;
    if (cover === null) return;
    uncover = util.presentLoading(cover);
    page?.sending.set(cover || '提交中');
  }

  function hideCover(): void {
    uncover?.();
    if (options.cover !== null) page?.sending.set('');
  }

  /**
   * Asks whether to send again. Removes the cover first, because it would hide the question. Returns undefined if the
   * user has left the page.
   */
  async function askToRepeat(...args: A): Promise<boolean | undefined> {
    hideCover();
    const isSure = !hasLeft() && (await util.ask({ message: '上次可能已经提交成功，确定再次提交？', cancel: '取消' }));
    if (hasLeft()) return undefined;
    if (isSure) showCover(...args);
    return isSure;
  }

  async function run(...args: A): Promise<void> {
    if (busy() || page?.leaving() || hasLeft()) return;
    busy.set(true);
    util.dismissToast();
    try {
      const validate = () => options.validate?.(...args);
      if (options.cover !== null && page?.stepsBeforeSending.size) {
        page.sending.set(NOT_SENT);
        if (!(await page.readyToSend(validate, warn)) || hasLeft()) return;
      } else {
        const problem = validate();
        if (problem) return void warn(problem);
      }
      // Only requests for new records and drafts have `content`.
      let isNew = false;
      const reply = await catchErrors(async () => {
        const pending = request(...args);
        if (!pending) return undefined;
        showCover(...args);
        const result = await pending;
        if (!result || !('send' in result)) return result;
        isNew = 'content' in result;
        return lostAttempts.sendOnce(result, () => askToRepeat(...args));
      });
      if (reply?.ok) options.afterSuccess?.(reply.data, ...args);
      const { changes } = options;
      // After the end of the session, reloading the lists and counters would sign the user out and close the form.
      if (reply && changes && !isSessionOver(reply)) {
        recordChanges.publish(typeof changes === 'function' ? changes(...args) : changes, { sender: page, isNew });
      }
      hideCover();
      if (!reply) return;
      if (hasLeft()) {
        if (reply.ok || !reply.message || options.silentAfterLeaving) return;
        util.presentToast(`刚才的内容可能没有提交成功：${reply.message}`);
      } else if (reply.ok) await options.done?.(reply.data, ...args);
      else {
        // No other toast replaces this one.
        if (isSessionOver(reply)) util.presentToast(SIGNED_ELSEWHERE);
        if (options.failed) await options.failed(reply, ...args);
        else util.presentToast(reply.message);
      }
    } finally {
      hideCover();
      if (!page?.leaving()) busy.set(false);
    }
  }
  return { run, busy: busy.asReadonly() };
}
