import { inject } from '@angular/core';
import { UtilService } from '../../core/dialogs/util.service';
import { revoking } from '../../core/features/revoking';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { QrcodeService } from '../../core/scan/qrcode.service';
import type { BullyingReport } from './report';

/** Returns the functions that `BullyingListPage` and `BullyingTodoPage` share. */
export function reporting() {
  const codes = inject(QrcodeService);
  const nav = inject(NavService);
  const profile = inject(ProfileService);
  const util = inject(UtilService);
  const may = (action: string) => profile.checkPermission(`bullying:${action}`);

  return {
    /** Whether the user has the right to an action, such as "dispatch", in the selected school. */
    may,

    report: () => nav.push('BullyingAddPage'),

    async scan(): Promise<void> {
      const code = await nav.modal('ScanPage');
      const area = code && (await codes.checkQrcode(code));
      if (!area) return;
      if ('equipment' in area || !area.codeSupport?.split(',').includes('BULLY')) {
        return util.ionAlert('该区域暂不支持欺凌扫码上报');
      }
      // Checked after the scan, which can select another school.
      if (!may('create')) return util.ionAlert('抱歉，您无权限上报欺凌情况');
      const { id, name } = area;
      await nav.push('BullyingAddPage', { area: { id, name } });
    },

    revoke: revoking<BullyingReport>(() => 'bullying', '确认撤销这条上报信息？'),
  };
}
