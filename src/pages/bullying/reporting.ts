import { inject } from '@angular/core';
import { action } from '../../core/action';
import { NavService } from '../../core/nav.service';
import { ProfileService } from '../../core/profile.service';
import { ReportScanService } from '../../core/report-scan.service';
import { Sent } from '../../core/sent';
import { UtilService } from '../../core/util.service';
import { BullyingService, MOVED_ON } from './bullying.service';
import type { BullyingReport } from './report';

/** What both lists of reports share: new ones, by hand or from a scanned code, and taking one back. */
export function reporting() {
  const nav = inject(NavService);
  const profile = inject(ProfileService);
  const reports = inject(BullyingService);
  const scanner = inject(ReportScanService);
  const sent = inject(Sent);
  const util = inject(UtilService);
  const may = (action: string) => profile.checkPermission(`bullying:${action}`);

  const revoke = action((report: BullyingReport) => reports.revoke(report), {
    cover: '撤销中',
    changes: 'bullying',
    failed: ({ status, message }) => {
      util.presentToast(message);
      if (status === MOVED_ON) sent.publish('bullying');
    },
  });

  return {
    /** In the school that is current. */
    may,

    report: () => nav.push('BullyingAddPage'),

    async scan(): Promise<void> {
      const about = await scanner.scan('BULLY');
      if (!about || !('area' in about)) return;
      // The code may have led to another school.
      if (!may('create')) return util.presentAlert('抱歉，您无权限上报欺凌情况');
      const { id, name } = about.area;
      await nav.push('BullyingAddPage', { area: { id, name } });
    },

    async revoke(report: BullyingReport): Promise<void> {
      if (!(await util.ask({ message: '确认撤销这条上报信息？', cancel: '取消' }))) return;
      await profile.changeDomain(report.domain);
      await revoke.run(report);
    },
  };
}
