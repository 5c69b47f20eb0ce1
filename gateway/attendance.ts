import { firstOfMonth, schoolDays } from './calendar.ts';
import type { Feature } from './router.ts';
import type { Absence, World } from './school.ts';

/** Two days of leave in each of the last months, by turns for all who work at the school. */
function staffLeave(world: World): Absence[] {
  const staff = world.members.filter(({ domain, departmentId }) => domain === 'primary' && departmentId);
  const hour = 3_600_000;
  return Array.from({ length: 12 }, (_, ago) => firstOfMonth(Date.now(), -ago)).flatMap((month, ago) => {
    const days = schoolDays({ start: month, end: firstOfMonth(month, 1) });
    return [2, 9].map((nth, index): Absence => {
      const [day = month, member] = [days[nth], staff[(ago * 2 + index) % staff.length]];
      const start = day + (index ? 13 : 7) * hour;
      return {
        id: `staff-leave-${ago * 2 + index + 1}`,
        memberId: member?.id ?? '',
        start,
        end: day + 18 * hour,
        createTime: start - 20 * hour,
      };
    });
  });
}

export const attendance: Feature = (_services, world) => {
  world.absences.push(...staffLeave(world));
};
