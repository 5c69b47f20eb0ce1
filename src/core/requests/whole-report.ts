import { pathSegment } from '../texts/texts';
import { plain, type ApiService } from './api.service';
import { MOVED_ON, asLeft, type Once } from './once';

/** Where the business platform keeps reports of bullying. */
export const REPORTS = '/v1/app/bullyReport';

interface WholeReport {
  id: string;
  state: string;
  description?: string;
}

/**
 * Reads a report of bullying anew and changes that, unless it has moved on since the user saw it. The platform takes no
 * single changes, and keeps what it is sent: every field goes back as it came, known or not.
 */
export function changeWhole<R extends WholeReport = WholeReport>(
  api: ApiService,
  path: string,
  { id, state }: Pick<R, 'id' | 'state'>,
  changes: (now: R) => object,
  isLeftSo: (now: R) => boolean = () => false,
): Once<unknown> {
  const read = () => plain(api.businessGet<R | null>(`${REPORTS}/${pathSegment(id)}`));
  return {
    of: id,
    async send() {
      const now = await read();
      if (!now.ok) return now;
      if (now.data?.state !== state) return MOVED_ON;
      return plain(api.businessPost(REPORTS + path, { ...now.data, ...changes(now.data) }, '', 'put'));
    },
    find: () => asLeft(read(), isLeftSo),
  };
}
