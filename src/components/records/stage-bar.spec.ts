/*
 * Plays sequences of events against `shownStage` without rendering the stage bar. A writable
 * record stands for the loaded data, and the reached stage is computed from it.
 */
import { computed, signal } from '@angular/core';
import { shownStage } from './stage-bar.component';

// Each row holds whether the user may act, the events, and the stage expected after each of them.
// The starting stage 2 is added in the final comparison.
test.each([
  ['follows the record', true, 'read 3, read 1', [3, 1]],
  ['is the tapped one until the record moves on', true, 'tap 0, read 2, read 3', [0, 0, 3]],
  ['stays after a refused step until the next load', true, 'refused 3, read 3, tap 0, read 3', [2, 3, 0, 0]],
  ['stays after a refused step if the record does, too', true, 'refused 2', [2]],
  ['is the last completed one after a refused step if the record was sent back', true, 'refused 1', [0]],
  ['follows the record after a refused step if the user cannot act', false, 'refused 3', [3]],
])('the shown stage %s', async (_, mayAct, events, expected) => {
  const record = signal({ stage: 2 });
  const reached = computed(() => record().stage);
  const stage = shownStage(record, reached, () => mayAct);
  const shown = [stage()];
  for (const event of events.split(', ')) {
    // The stage is the event's last character, so it must have one digit.
    const to = Number(event.at(-1));
    // Sets a new object even for an unchanged stage, as a load does. After "refused 3" this lets
    // "read 3" move the shown stage from 2 to 3.
    const read = async () => record.set({ stage: to });
    if (event.startsWith('tap')) stage.set(to);
    else if (event.startsWith('refused')) await stage.keepDuring(Promise.resolve().then(read));
    else await read();
    shown.push(stage());
  }
  expect(shown).toEqual([2, ...expected]);
});
