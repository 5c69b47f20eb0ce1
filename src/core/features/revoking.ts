import { inject } from '@angular/core';
import { UtilService } from '../dialogs/util.service';
import { ProfileService } from '../profile.service';
import { action } from '../requests/action';
import { ApiService } from '../requests/api.service';
import { findChanged, type Once } from '../requests/once';
import type { RecordApp } from '../requests/record-changes';
import { updateBullyingReport } from '../requests/bullying-report';
import { pathSegment, sameId } from '../texts/texts';
import { FEATURES, roleOf } from './features';

interface ListedReport {
  id: string;
  domain?: string;
  description?: string;
  createBy?: string;
}

/** Returns the request that revokes an undispatched report, or undefined if reports of this app can't be revoked. */
export function revoke(api: ApiService, app: RecordApp, id: string): Once<unknown> | undefined {
  const isRevoked = ({ state }: { state: string }) => state === 'CANCELED';
  const request = FEATURES[app].revoke;
  if (!request) return undefined;
  if (request === 'update') {
    const step = { reportId: id, recordState: 'CANCELED' };
    return updateBullyingReport(
      api,
      '/reback',
      { id, state: 'CREATED' },
      ({ description }) => ({ state: 'CANCELED', proccess: { ...step, description } }),
      isRevoked,
    );
  }
  const [service, path] = request;
  const record = `${path}/${pathSegment(id)}`;
  return {
    key: id,
    send: () => api.module(service, `${record}/cancel`),
    find: () => findChanged(api.module<{ state: string }>(service, `${record}/read`), isRevoked),
  };
}

/**
 * Returns a function that asks the user and then revokes a listed report. The question contains the description,
 * because rows can move just before a tap. The request is sent in the relation in which the user created the report, or
 * in one whose role works with such reports.
 */
export function revoking<R extends ListedReport>(
  appOf: (report: R) => RecordApp,
  message: string,
  done?: (report: R) => void,
) {
  const api = inject(ApiService);
  const profile = inject(ProfileService);
  const util = inject(UtilService);
  const { run } = action(
    (report: R) => {
      const { id, domain = '', createBy } = report;
      const worksWith = roleOf(appOf(report));
      void profile.changeDomain(
        domain,
        (relation, rights) => sameId(relation.domainUserId, createBy) || worksWith(relation, rights),
      );
      return revoke(api, appOf(report), id);
    },
    { cover: '撤销中', changes: appOf, done: (_, report) => done?.(report) },
  );
  return async (report: R): Promise<void> => {
    if (!(await util.ask({ subHeader: report.description, message, cancel: '取消' }))) return;
    const present = profile.currentRet();
    await run(report);
    // Returns to the previous role if the report is from the same school.
    if (sameId(present?.domain, report.domain)) profile.switchRelation(present);
  };
}
