/*
 * Builds a fixed set of sample alarms at start, notifies staff of the latest three, and serves the
 * alarms of the caller's school through `search`.
 */
import { search } from './query.ts';
import type { Feature } from './router.ts';

export const alarms: Feature = ({ danger }, world) => {
  const hours = [3, 27, 70, 95, 140, 190, 260, 333, 401, 480, 555, 640];
  const raised = hours.map((hoursAgo, index) => {
    // Every third alarm, starting with the first, goes to the second school: four of the twelve,
    // against eight for the first school.
    const { id, name } = world.schools[index % 3 ? 0 : 1]!;
    return { id: `alarm-${index + 1}`, domain: id, domainInfo: { name }, alarmTime: Date.now() - hoursAgo * 3_600_000 };
  });
  // The hours ascend, so the first three alarms are the newest.
  for (const { domain, domainInfo, alarmTime } of raised.slice(0, 3)) {
    world.notify(
      world.members.filter((member) => member.domain === domain && member.userType === 'STAFF'),
      { appBundleId: 'alarmNotify', message: `${domainInfo.name}发出一键报警`, createTime: alarmTime },
    );
  }

  danger.post('/v1/alarm/search', ({ school, body }) =>
    search(
      raised.filter(({ domain }) => domain === school.id),
      body,
    ),
  );
};
