/*
 * Checks how `rowsSeen` turns a scroll position into a row count, with rows 120 pixels high.
 */
import { rowsSeen } from './list-content.component';

// 540 / 120 = 4.5 rounds up to 5; -80 counts as 0; 900 / 120 gives 8, which `total` limits to 3.
test.each([
  { visible: 500, scrolled: 0, total: 50, seen: 4 },
  { visible: 500, scrolled: 40, total: 50, seen: 5 },
  { visible: 500, scrolled: 160, total: 50, seen: 6 },
  { visible: 580, scrolled: 0, total: 50, seen: 5 },
  { visible: 580, scrolled: 100, total: 50, seen: 6 },
  { visible: 500, scrolled: -80, total: 50, seen: 4 },
  { visible: 500, scrolled: 400, total: 3, seen: 3 },
])(
  '$scrolled px scrolled, $visible px visible: the user has seen $seen of $total rows',
  ({ scrolled, visible, total, seen }) => expect(rowsSeen(scrolled, visible, 120, total)).toBe(seen),
);
