import type { Feature } from './router.ts';

/**
 * What is open in the features that keep no records here yet: nothing. The to-do tab and a scanned area ask all of
 * them; a feature takes its lines along when it gets a file of its own.
 */
export const todos: Feature = ({ visitor }) => {
  visitor.get('/v1/app/order/getCountByReservation', () => ({ totalNum: 0 }));
};
