/*
 * Checks the text that `transText` makes from a schedule, given as JSON or as an object. Partial
 * schedules still give a text, while broken JSON and undefined give '' instead of an error.
 */
import { transText, type PatrolCycle } from './patrol';

it.each<[PatrolCycle, unknown, string]>([
  ['DAY', '{"startTime":"08:00","endTime":"09:30"}', '(08:00 - 09:30)'],
  ['DAY', '{"endTime":"09:30"}', '(09:30)'],
  ['WEEK', { weekday: ' 周一  周四 ', startTime: '08:00' }, '周一  周四  (08:00)'],
  ['WEEK', '{"weekday":"","pushWeek":5}', '无'],
  ['MONTH', '{"startTime":"08:00"}', '(08:00)'],
  ['MONTH', '{"monthTime":{"type":"WEEK","time":" 第一周 "}}', '第一周'],
  ['MONTH', '{}', ''],
  ['DAY', '{"startTime":', ''],
  ['DAY', undefined, ''],
])('a %s task with the schedule %j shows “%s”', (type, timeStr, text) => expect(transText(timeStr, type)).toBe(text));
