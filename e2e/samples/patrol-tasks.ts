/** The pages that a task opens have no samples, because they show the data that the task has loaded. */
export const patrolTasks: Record<string, object> = {
  PatrolDetailPage: { id: 'patrol-1-2-1' },
};
