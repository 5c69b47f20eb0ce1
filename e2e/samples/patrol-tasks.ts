/** `PatrolDetailPage` loads the data of the pages that it opens, so these pages have no samples. */
export const patrolTasks: Record<string, object> = {
  PatrolDetailPage: { id: 'patrol-1-2-1' },
};
