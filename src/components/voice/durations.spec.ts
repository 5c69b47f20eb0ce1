/*
 * Checks that `clockText` drops fractions and adds minutes and hours only when needed, and that
 * `durationToSec` reverses it.
 */
import { clockText, durationToSec } from './durations';

describe('voice note lengths', () => {
  it.each([
    [0.4, '00'],
    [7.9, '07'],
    [65, '01:05'],
    [3605, '01:00:05'],
  ])('%d s are formatted as "%s", which is parsed as whole seconds', (seconds, text) => {
    expect([clockText(seconds), durationToSec(text)]).toEqual([text, Math.floor(seconds)]);
  });
});
