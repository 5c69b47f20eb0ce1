import { inject } from '@angular/core';
import { AccountService } from '../../core/account/account.service';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';
import { action, type Action } from '../../core/requests/action';

/** Creates the action that sends an SMS code to a phone number. Nothing is sent if `phone` returns undefined. */
export function sendCode(phone: () => string | undefined, cover: string, done: () => unknown): Action<[]> {
  const account = inject(AccountService);
  const page = inject(Page);
  const util = inject(UtilService);
  return action(
    () => {
      const to = phone();
      return to ? account.verify(to) : undefined;
    },
    {
      cover,
      silentAfterLeaving: true,
      done: () => page.shown() && done(),
      failed: (reply) => util.presentToast(reply.refused ? reply.message : '发送验证码失败，请重试'),
    },
  );
}
