import { inject } from '@angular/core';
import { UtilService } from '../dialogs/util.service';
import { ProfileService } from '../profile.service';
import { action } from '../requests/action';
import { ApiService } from '../requests/api.service';
import { asLeft, type Once } from '../requests/once';
import type { ChangingApp } from '../requests/sent';
import { changeWhole } from '../requests/whole-report';
import type { ApiKey } from '../setting.service';
import { pathSegment, sameId } from '../texts/texts';
import { roleOf } from './features';

/** A report as its list has it. */
interface Listed {
  id: string;
  domain?: string;
  description?: string;
  createBy?: string;
}

/** Where reports are kept that are taken back alike; bullying goes another way. */
const RECORDS: Partial<Record<string, readonly [service: ApiKey, path: string]>> = {
  danger: ['danger_url', '/v1/danger'],
  equipment: ['equipment_url', '/v1/repair'],
  dispute: ['dispute_url', '/v1/dispute'],
};

/** Takes back what nobody has dispatched yet. `app` is the id of the app that it belongs to. */
export function revoke(api: ApiService, app: string, id: string): Once<unknown> {
  const isRevoked = ({ state }: { state: string }) => state === 'CANCELED';
  const [service, path] = RECORDS[app] ?? [];
  if (!service) {
    const step = { reportId: id, recordState: 'CANCELED' };
    return changeWhole(
      api,
      '/reback',
      { id, state: 'CREATED' },
      ({ description }) => ({ state: 'CANCELED', proccess: { ...step, description } }),
      isRevoked,
    );
  }
  const record = `${path}/${pathSegment(id)}`;
  return {
    of: id,
    send: () => api.module(service, `${record}/cancel`),
    find: () => asLeft(api.module<{ state: string }>(service, `${record}/read`), isRevoked),
  };
}

/**
 * Takes a report back from its row in a list: as whoever has made it, or works with such reports. Rows move under the
 * finger, so that the question says which report it means.
 */
export function revoking<R extends Listed>(
  appOf: (report: R) => ChangingApp,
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
    // The page goes on in the school of the report, but in the role of before.
    if (present?.domain === report.domain) profile.enter(present);
  };
}
