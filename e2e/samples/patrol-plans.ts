/**
 * Gives sample parameters for the patrol plan pages. Months count from 0, so the selected month is
 * January 2027.
 */
export const patrolPlans: Record<string, object> = {
  PatrolReleasePage: { area: { id: 'primary-area-3', name: '101教室' } },
  PatrolMonthdatePage: { selectedMonth: [new Date(2027, 0).getTime()] },
  PatrolListPage: { type: 'day', school: true, patrolOverviewId: 'plan-8' },
  PatrolTaskPage: { type: 'day' },
};
