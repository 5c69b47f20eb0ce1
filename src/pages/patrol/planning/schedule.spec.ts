/*
 * Checks the date arithmetic of a plan and the request built from it. The helpers turn short texts
 * into local midnights, the form in which the schedule keeps its days. A complete sample plan
 * serves as the base, and the cases override the fields they are about.
 */
import type { PatrolCycle } from '../patrol';
import { groupText, missingEntry, releaseBody, type Release, type ReleaseGroup } from './release';
import { NOTHING_PLANNED, daysBetween, monthsBetween, toggleDate, weekCount, type Schedule } from './schedule';

/**
 * With slashes the text is read as local time; an ISO date with hyphens would be read as UTC and
 * could miss the local midnight.
 */
const day = (text: string) => new Date(`2024/${text}`).getTime();
/**
 * Splitting an empty text yields one empty string. The filter drops it, so '' stands for no days.
 */
const days = (texts: string) => texts.split(' ').filter(Boolean).map(day);

it.each([
  ['a tap on a first day picks it', '', '05/03', '05/03'],
  [
    'a tap on a second day also picks the days between, even across months',
    '04/29',
    '05/02',
    '04/29 04/30 05/01 05/02',
  ],
  ['a tap on a third day adds only this day', '05/01 05/02', '05/09', '05/01 05/02 05/09'],
  ['a tap on a picked day removes it', '05/01 05/02 05/03', '05/02', '05/01 05/03'],
])('%s', (_, picked, tapped, expected) => {
  expect(toggleDate(days(picked), day(tapped), daysBetween)).toEqual(days(expected));
});

// The tapped month lies before the picked one, so this also shows that the two are sorted before
// the gap is filled.
it('a tap on a second month also picks the months between, even across years', () => {
  const months = ['2024/11/01', '2024/12/01', '2025/01/01', '2025/02/01'].map((text) => new Date(text).getTime());
  expect(toggleDate([months[3]!], months[0]!, monthsBetween)).toEqual(months);
});

// 2024/05/06 is a Monday. So 05/05 to 05/06 touches two weeks although it has two days, while
// 05/06 to 05/12 is exactly one.
it.each([
  ['05/06', '05/12', 1],
  ['05/05', '05/06', 2],
  ['05/01', '05/07', 2],
  ['05/06', '05/19', 2],
  ['05/05', '05/05', 1],
])('a plan from %s to %s has %i calendar weeks', (from, to, weeks) => {
  expect(weekCount(day(from), day(to))).toBe(weeks);
});

const area = { id: 'a', data: { name: '操场' } };
const group: ReleaseGroup = { id: '1', areaList: [area], userList: [{ id: 'm', name: '赵铁山' }] };
/**
 * Has no dates yet, so a case must add them before the plan counts as complete.
 */
const plan: Release = { ...NOTHING_PLANNED, type: 'DAY', patrolType: 'AREA', name: '巡查', groups: [group] };

// `{}` for DAY shows that undefined times vanish from the JSON, whereas a null `pushWeek` stays.
// In the MONTH case 06/02 is dropped, because June is not among the chosen months.
it.each<[PatrolCycle, Partial<Schedule>, object]>([
  ['DAY', { dates: days('05/01 05/02') }, { timeStr: '{}', patrolCount: 2, dateList: days('05/01 05/02') }],
  [
    'WEEK',
    { dates: days('05/01 05/07'), weekdays: ['周三', '周一'], pushWeek: null, startTime: '08:00' },
    { timeStr: '{"startTime":"08:00","weekday":" 周三  周一 ","pushWeek":null}', patrolCount: 2, autoComplete: false },
  ],
  [
    'MONTH',
    { dates: days('05/01 07/01'), monthTime: { type: 'DAY', time: days('05/31 06/02 07/01') } },
    { timeStr: '{"monthTime":{"time":"2024-05-31,2024-07-01","type":"DAY"}}', endDate: day('07/01') },
  ],
  ['SPECIAL', { dates: days('05/01 05/09') }, { timeStr: '{"time":"2024/05/01,2024/05/09"}' }],
])('a %s plan sends only the schedule fields of its cycle', (type, schedule, sent) => {
  const body = releaseBody({ ...plan, ...schedule, type });
  expect(body).toMatchObject(sent);
  // `toMatchObject` ignores surplus keys, so the absence of these two needs a check of its own.
  expect(Object.keys(body).filter((key) => ['autoComplete', 'dateList'].includes(key))).toEqual(
    { DAY: ['autoComplete', 'dateList'], WEEK: ['autoComplete'], MONTH: ['dateList'], SPECIAL: [] }[type],
  );
});

// "Q c" stands between the two P entries to show that a group gathers members that are not
// adjacent, and that groups keep the order of first appearance.
it('second-level indicators stand in brackets after the first level', () => {
  const points = ['P a', 'Q c', 'P b'].map((text) => text.split(' ') as [string, string]);
  const contents = points.map(([parentName, name]) => ({ id: name, data: { name, parentName } }));
  expect(groupText('SECURITY', contents)).toBe('P(a、b)、Q(c)');
});

// The second expectation uses the same plan with its member, which proves that nothing else was
// missing.
it('a group without members prevents the release', () => {
  const dates = days('05/01');
  expect(missingEntry({ ...plan, dates, groups: [{ ...group, userList: [] }] })).toBe('请选择人员');
  expect(missingEntry({ ...plan, dates })).toBeUndefined();
});
