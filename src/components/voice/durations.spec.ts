import { clockText, durationToSec } from './durations';

describe('the length of a voice note', () => {
  it.each([
    [0.4, '00'],
    [7.9, '07'],
    [65, '01:05'],
    [3605, '01:00:05'],
  ])('converts %d s to "%s" and back', (seconds, text) => {
    expect([clockText(seconds), durationToSec(text)]).toEqual([text, Math.floor(seconds)]);
  });
});
