import { pathSegment } from '../texts/texts';
import { withRefusalText, type ApiService } from './api.service';
import { RECORD_CHANGED, findChanged, type Once } from './once';

export const BULLYING_REPORTS = '/v1/app/bullyReport';

interface StoredReport {
  id: string;
  state: string;
  description?: string;
}

/**
 * Returns the request that changes some fields of a bullying report. Sends all fields, because the service replaces the
 * whole report. Sends nothing if the stored report has another `state`. After a lost reply, `matches` tells whether the
 * report already has the changes.
 */
export function updateBullyingReport<R extends StoredReport = StoredReport>(
  api: ApiService,
  path: string,
  { id, state }: Pick<R, 'id' | 'state'>,
  changes: (now: R) => object,
  matches: (now: R) => boolean = () => false,
): Once<unknown> {
  // Quiet, because signing out would close the form after the end of the session.
  const read = () => withRefusalText(api.businessQuiet<R | null>(`${BULLYING_REPORTS}/${pathSegment(id)}`));
  return {
    key: id,
    async send() {
      const now = await read();
      if (!now.ok) return now;
      if (now.data?.state !== state) return RECORD_CHANGED;
      return withRefusalText(
        api.businessPost(BULLYING_REPORTS + path, { ...now.data, ...changes(now.data) }, '', 'put'),
      );
    },
    find: () => findChanged(read(), matches),
  };
}
