import { pathSegment } from '../texts/texts';
import { withRefusalText, type ApiService } from './api.service';
import { RECORD_CHANGED, findChanged, hasSameValues, type Once } from './once';

export const BULLYING_REPORTS = '/v1/app/bullyReport';

interface StoredReport {
  id: string;
  state: string;
  description?: string;
  proccess?: object | null;
}

/**
 * Returns the request that changes some fields of a bullying report. Sends all fields, because the service replaces the
 * whole report. Sends nothing if a field of `seen` has another value in the stored report. After a lost reply, `matches`
 * tells whether the report already has the changes.
 */
export function updateBullyingReport<R extends StoredReport = StoredReport>(
  api: ApiService,
  path: string,
  seen: Pick<R, 'id' | 'state'> & Partial<R>,
  changes: (now: R) => object,
  matches: (now: R) => boolean = () => false,
): Once<unknown> {
  const read = () => withRefusalText(api.businessGet<R | null>(`${BULLYING_REPORTS}/${pathSegment(seen.id)}`));
  // `hasSameValues` can't compare objects, such as the last step.
  const withStepAsText = (report: Partial<R>) => ({ ...report, proccess: JSON.stringify(report.proccess ?? null) });
  const isAsSeen = (now: R) => hasSameValues(withStepAsText(now), withStepAsText(seen), Object.keys(seen));
  return {
    key: seen.id,
    async send() {
      const now = await read();
      if (!now.ok) return now;
      if (!now.data || !isAsSeen(now.data)) return RECORD_CHANGED;
      return withRefusalText(
        api.businessPost(BULLYING_REPORTS + path, { ...now.data, ...changes(now.data) }, '', 'put'),
      );
    },
    find: () => findChanged(read(), matches),
  };
}
