/*
 * Stores the monthly safety reports of schools, at most one for each school and month. Set-up
 * fills in sample reports for past months, and `add` stores both these and the ones sent by the
 * app. `reportOfMonth` finds a report by the start of its date text, which the app can ask for
 * before writing and which the create route uses to refuse duplicates. `trainings` supplies the
 * training figures for the samples and for that first question.
 */
import { dayText, firstOfMonth, midnight, periodOf } from './calendar.ts';
import { paged } from './query.ts';
import { refuse, requireFields, type Feature, type Json } from './router.ts';
import { ACCIDENTS, ACCIDENT_TYPES, MONTHS } from './sample-month-reports.ts';
import type { School } from './school.ts';

const REPORTS = '/v1/webapi/monthlyreport';
/**
 * These must have a value when a report is sent, so an empty string is refused.
 */
const REQUIRED_FIELDS = ['author', 'mobile', 'securityName', 'comprehensive', 'production'];
/** Counted back from the current month. */
const MONTH_WITHOUT_REPORT = 3;
/** Counted back from the current month. */
const OLDEST_MONTH = 13;

interface Report {
  id: string;
  orgId: string;
  /**
   * Text that starts with the year and month, as in `2024-03`. Finding a month and sorting both
   * depend on this form.
   */
  reportDate: string;
  createTime: number;
  [field: string]: Json;
}

export const monthReport: Feature = ({ campus }, world) => {
  const types = ACCIDENT_TYPES.map((accidentName, index) => ({ id: `accident-type-${index + 1}`, accidentName }));
  const reports: Report[] = [];

  const trainings = ({ id }: School, date: string) => {
    // Takes the month from the text: `2024-03` gives index 2. Text without a valid month finds no
    // entry and falls back to 0 activities.
    const [activities] = MONTHS[Number(date.slice(5, 7)) - 1] ?? [0];
    const pupils = world.members.filter(({ domain, userType }) => domain === id && userType === 'STUDENT').length;
    // Each pupil counts once for each activity: 4 activities with 300 pupils give 1200.
    return { trainCount: activities, trainNUm: activities * pupils };
  };
  const reportOfMonth = (school: School, month: string) =>
    reports.find(({ orgId, reportDate }) => orgId === school.id && reportDate.startsWith(month));
  const add = (school: School, report: Json, time: number) => {
    // The spread comes first, so a sent `id`, `orgId` or `createTime` can't replace the values set
    // here.
    reports.push({
      ...report,
      id: `month-report-${reports.length + 1}`,
      orgId: school.id,
      createTime: Math.floor(time / 1000),
    });
  };

  for (const school of world.schools) {
    const staff = world.members.filter(({ domain, userType }) => domain === school.id && userType === 'STAFF');
    const head = staff.find(({ role }) => role === 'principal');
    const author = staff.find(({ role }) => role === 'dispatcher') ?? head;
    // A school without a principal gets no sample reports, even if it has a dispatcher to write
    // them.
    if (!head || !author) continue;
    // Runs from the oldest month to the last one. With one of the 13 months skipped, each school
    // gets 12 reports.
    for (let ago = OLDEST_MONTH; ago > 0; ago--) {
      if (ago === MONTH_WITHOUT_REPORT) continue;
      const month = firstOfMonth(Date.now(), -ago);
      const reportDate = `${dayText(month)} 09:00:00`;
      const accident = school.id === 'primary' ? ACCIDENTS[ago] : undefined;
      const [, comprehensive, production] = MONTHS[new Date(month).getMonth()]!;
      const { trainCount, trainNUm } = trainings(school, reportDate);
      add(
        school,
        {
          orgName: school.name,
          reportDate,
          securityName: head.name,
          author: author.name,
          mobile: author.phone,
          securityActivityNum: trainCount,
          securityPartakeNum: trainNUm,
          comprehensive,
          production,
          accidentList: types.map(({ id, accidentName }) => {
            // The type of this month's accident gets `injuriesNum` 1, because `Number(true)` is 1;
            // the others get 0.
            const state = accidentName === accident?.type;
            return { symAtypeId: id, symAtypeName: accidentName, deathNum: 0, injuriesNum: Number(state), state };
          }),
          recordList: accident
            ? [
                {
                  accidentDate: `${dayText(midnight(month, accident.day - 1))} 10:20:00`,
                  accidentMark: accident.mark,
                  accidentDescribe: accident.describe,
                },
              ]
            : [],
        },
        // the afternoon of the last day of the month
        firstOfMonth(month, 1) - 7.6 * 3_600_000,
      );
    }
  }

  campus.get('/v1/webapi/monthlyreportaccidenttype/findAllApp', () => types);
  campus.get(`${REPORTS}/isExsit`, ({ school, query }) => {
    const month = query['reportDate'] ?? '';
    return { flag: !!reportOfMonth(school, month), ...trainings(school, month) };
  });
  campus.get(`${REPORTS}/pageApp`, ({ member, school, query }) => {
    if (!world.hasPermission(member, 'sreport.report:read')) throw refuse(1004, '');
    const own = reports.filter(({ orgId }) => orgId === school.id);
    // `own` is a new array, so sorting it leaves the order of `reports` alone.
    return paged(
      own.sort((a, b) => b.reportDate.localeCompare(a.reportDate)),
      query,
    );
  });
  campus.get(`${REPORTS}/app/:id`, ({ member, school, params }) => {
    if (!world.hasPermission(member, 'sreport.report:read')) throw refuse(1004, '');
    // A report of another school gets the same answer as an unknown id.
    const found = reports.find(({ id, orgId }) => id === params.id && orgId === school.id);
    if (!found) throw refuse(1001, '该月报不存在');
    return found;
  });
  campus.post(`${REPORTS}/app`, ({ member, school, body }) => {
    if (!world.hasPermission(member, 'sreport.report:create')) throw refuse(1004, '');
    // `String` lets a missing date reach the `NaN` test below instead of throwing here.
    const { start } = periodOf(String(body.reportDate).slice(0, 7));
    if (Number.isNaN(start) || body.orgId !== school.id || REQUIRED_FIELDS.some((field) => !body[field])) {
      throw refuse(400, '月报信息不完整');
    }
    requireFields(body, 'orgName', 'reportTitle', 'reportStatus', 'enabled', 'securityActivityNum');
    requireFields(body.accidentList, 'symAtypeId', 'symAtypeName', 'deathNum', 'injuriesNum', 'state');
    requireFields(body.recordList, 'accidentDate', 'accidentMark', 'accidentDescribe');
    if (reportOfMonth(school, body.reportDate.slice(0, 7))) throw refuse(409, '该月份的月报已存在');
    add(school, body, Date.now());
  });
};
