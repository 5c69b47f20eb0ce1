/** The other pages of a patrol task have no samples: samples are plain data and can't contain an `OpenTask`. */
export const patrolTasks: Record<string, object> = {
  PatrolDetailPage: { id: 'patrol-1-2-1' },
};
