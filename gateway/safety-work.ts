import { midnight, periodOf, schoolDays } from './calendar.ts';
import { refuse, type Feature } from './router.ts';

/** Each kind of work happens on this percentage of school days. */
const PERCENTAGES: Record<string, number> = { patrol: 100, trouble: 40, bull: 4, dispute: 8, drill: 5, meeting: 20 };

/** Counts the safety work of a school in a period. */
export const safetyWork: Feature = ({ campus }, world) => {
  campus.post('/v1/app/appSafeWorkCount/getCount', ({ member, body }) => {
    if (!world.hasPermission(member, 'workstate:*') || body.domain !== member.domain) throw refuse(1004, '');
    const from = periodOf(body.startDate);
    const to = periodOf(body.endDate);
    if (!(from.start < to.end)) throw refuse(400, '查询时间不正确');
    const days = schoolDays({ start: from.start, end: Math.min(to.end, midnight(Date.now(), 1)) });
    // each date always has the same safety work, so that the counts of two periods add up
    const countUntil = (day: number, share: number) => Math.floor((Math.round(day / 86_400_000) * share) / 100);
    const count = (share: number) =>
      days.filter((day) => countUntil(day, share) > countUntil(day - 86_400_000, share)).length;
    return Object.fromEntries(
      String(body.type)
        .split(',')
        .map((id) => [id, count(PERCENTAGES[id] ?? 0)]),
    );
  });
};
