/** The pages that a patrol opens have no samples: they only show data that the patrol's page has loaded. */
export const patrolTasks: Record<string, object> = {
  PatrolDetailPage: { id: 'patrol-1-2-1' },
};
