import { inject } from '@angular/core';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { Loudspeakers } from './loudspeakers';

/**
 * Returns a function that resolves with the terminals for a broadcast. If there are none, tells the user why and
 * resolves with undefined. `signInError` is the message if the sign-in to the broadcast server fails.
 */
export function broadcastTargets(signInError = ''): () => Promise<readonly string[] | undefined> {
  const speakers = inject(Loudspeakers);
  const util = inject(UtilService);
  const nav = inject(NavService);
  const page = inject(Page);
  return async () => {
    if (!speakers.zones()) {
      await speakers.askForNetwork();
      const uncover = util.presentLoading();
      const reply = await speakers.readZones();
      if (!uncover()) return undefined;
      if (!reply.ok) {
        if (signInError && !speakers.signedIn()) util.ionAlert(signInError);
        else util.presentToast(reply.message);
        return undefined;
      }
    }
    const terminals = speakers.targets();
    if (terminals.length) return terminals;
    const choose = await util.ask({
      header: '请选择广播区域',
      subHeader: '使用广播功能前，请先选择广播区域',
      cancel: '取消',
      ok: '选择区域',
    });
    // A tapped notification may have opened another page during the question.
    if (choose && page.shown()) await nav.push('BroadcastRegionPage');
    return undefined;
  };
}
