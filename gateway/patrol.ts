import { patrolChecks } from './patrol-checks.ts';
import { patrolPlans } from './patrol-plans.ts';
import { patrolTasks } from './patrol-tasks.ts';
import type { Feature } from './router.ts';
import { samplePlans } from './sample-patrols.ts';

/**
 * Patrols. When a plan is released, each group gets one task for each day, week or month of the plan. The members check
 * the areas, indicators or devices of their task.
 */
export const patrol: Feature = ({ patrol }, world) => {
  const tasks = patrolTasks(patrol, world);
  const release = patrolPlans(patrol, world, tasks);
  const finishSample = patrolChecks(patrol, world, tasks);

  for (const { by, missed, disabled, ...plan } of samplePlans(world)) {
    const released = release(plan, world.member(by)!, plan.startDate - 16 * 3_600_000);
    const past = released.filter(({ endDate }) => endDate < Date.now());
    past.forEach((task, index) => {
      task.enable = index !== disabled;
      if (!missed?.includes(index)) finishSample(task, index);
    });
  }
};
