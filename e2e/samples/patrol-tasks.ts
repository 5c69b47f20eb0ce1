/** The pages above a task share what it has loaded; alone they have nothing to show. */
export const patrolTasks: Record<string, object> = {
  PatrolDetailPage: { id: 'patrol-1-2-1' },
};
