import { inject } from '@angular/core';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { Loudspeakers } from './loudspeakers';

/**
 * Where a broadcast goes: `const terminals = await addressed()`, with `addressed = addressing()`. Nothing when it can't
 * be said; the user knows why by then, or chooses. `notSignedIn` is what is told where the server doesn't let the user in.
 */
export function addressing(notSignedIn = ''): () => Promise<readonly string[] | undefined> {
  const [speakers, util, nav, page] = [inject(Loudspeakers), inject(UtilService), inject(NavService), inject(Page)];
  return async () => {
    if (!speakers.zones()) {
      await speakers.askForNetwork();
      const uncover = util.presentLoading();
      const reply = await speakers.readZones();
      if (!uncover()) return undefined;
      if (!reply.ok) {
        if (notSignedIn && !speakers.signedIn()) util.ionAlert(notSignedIn);
        else util.presentToast(reply.message);
        return undefined;
      }
    }
    const terminals = speakers.addressed();
    if (terminals.length) return terminals;
    const choose = await util.ask({
      header: '请选择广播区域',
      subHeader: '使用广播功能前，请先选择广播区域',
      cancel: '取消',
      ok: '选择区域',
    });
    // Over the page of another school it would be that school's.
    if (choose && page.shown()) await nav.push('BroadcastRegionPage');
    return undefined;
  };
}
