import { paged } from './query.ts';
import type { Feature } from './router.ts';

/**
 * What is open in the features that keep no records here yet: nothing. The to-do tab and a scanned area ask all of
 * them; a feature takes its lines along when it gets a file of its own.
 */
export const todos: Feature = ({ campus, visitor }) => {
  const none = { totalNum: 0 };
  campus.get('/v1/app/bullyReport/getCountByUpcoming', () => ({ dispatchCount: 0, resolveCount: 0 }));
  campus.get('/v1/app/bullyReport/appPage', ({ query }) => paged([], query));
  visitor.get('/v1/app/order/getCountByReservation', () => none);
};
