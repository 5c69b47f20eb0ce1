/** The pages that `PatrolDetailPage` opens have no samples, because it loads their data. */
export const patrolTasks: Record<string, object> = {
  PatrolDetailPage: { id: 'patrol-1-2-1' },
};
