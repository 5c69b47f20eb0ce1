import { search } from './query.ts';
import type { Feature } from './router.ts';

/**
 * What is open in the features that keep no records here yet: nothing. The to-do tab and a scanned area ask all of
 * them; a feature takes its lines along when it gets a file of its own.
 */
export const todos: Feature = ({ dispute, visitor }) => {
  const none = { totalNum: 0 };
  dispute.post('/v1/dispute/search/allTodo', () => none);
  dispute.post('/v1/dispute/search/todo', ({ body }) => search([], body));

  visitor.get('/v1/app/order/getCountByReservation', () => none);
};
