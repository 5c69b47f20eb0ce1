import { inject } from '@angular/core';
import { UtilService } from '../../core/dialogs/util.service';
import { action } from '../../core/requests/action';
import { Loudspeakers, type Broadcast } from './loudspeakers';
import { shortName } from './texts';

/** Returns a function that stops a broadcast after the user has confirmed. */
export function stopAction(): (broadcast: Broadcast, question?: string) => Promise<void> {
  const speakers = inject(Loudspeakers);
  const util = inject(UtilService);
  const stop = action((broadcast: Broadcast) => speakers.stop(broadcast), {
    cover: null,
    done: (_, { piece }) => util.presentToast(piece.kind === 'music' ? '广播已停止' : '录音广播已停止'),
    failed: async (reply, broadcast) => {
      // A broadcast that can't be stopped and has no planned end would block all others, so the user can hide it.
      if (!reply.refused || broadcast.until < Infinity) util.presentToast(reply.message);
      else if (await util.askYesOrNo('停止失败，是否不再显示该广播？')) speakers.forget(broadcast);
    },
  });
  return async (broadcast, question = '确认停止广播') => {
    if (speakers.stopping()) return;
    const subHeader = shortName(broadcast.piece.name);
    if (await util.ask({ header: question, subHeader, cancel: '取消' })) await stop.run(broadcast);
  };
}
