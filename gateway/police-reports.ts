/*
 * Builds the reports once during setup and afterwards only filters them, by the school of the
 * caller and, if wanted, by year.
 */
import { firstOfMonth } from './calendar.ts';
import { search } from './query.ts';
import { requireFields, type Feature } from './router.ts';

interface WorkReport {
  id: string;
  domain: string;
  policeName: string;
  reportDate: number;
  createTime: number;
}

/** The monthly work reports of school police from this year and the last two. */
export const policeReports: Feature = ({ emergency, inspection }, world) => {
  // In March `getMonth()` is 2, which gives 26 reports: January and February, and 24 for the two
  // years before. The current month has none yet.
  const months = 24 + new Date().getMonth();
  const reports = world.members
    .filter(({ role }) => role === 'police')
    .flatMap(({ id, domain, name }) =>
      Array.from({ length: months }, (_, index): WorkReport => {
        // the evening of the last day of a month
        const time = firstOfMonth(Date.now(), -index) - 5 * 3_600_000;
        // The list starts with the newest report, which has the highest number, so numbers rise
        // with time.
        const number = months - index;
        return { id: `${id}-report-${number}`, domain, policeName: name, reportDate: time, createTime: time };
      }),
    );

  emergency.post('/v1/school/search', ({ school: { id, name } }) => ({ rows: [{ id, name }], total: 1 }));
  inspection.post('/v1/pinspectionReport/search', ({ school, body }) => {
    // Kept out of the query because reports have no such field. It is compared as text with the
    // local year.
    const { keyYear, ...query } = body;
    requireFields(query, 'sort');
    const wanted = ({ domain, reportDate }: WorkReport) =>
      domain === school.id && (!keyYear || `${new Date(reportDate).getFullYear()}` === keyYear);
    return search(reports.filter(wanted), query);
  });
};
