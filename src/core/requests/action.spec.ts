/*
 * Runs one action twice with a `send` that throws, and checks the toast, the log and what reaches
 * `done`.
 */
import { TestBed } from '@angular/core/testing';
import { UtilService } from '../dialogs/util.service';
import { action } from './action';
import { CONNECTION_LOST } from './api.service';

test('an unexpected error counts as a lost reply, so the next attempt doesn’t store the record twice', async () => {
  // `catchErrors` logs the error; the mock keeps it out of the test output.
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const { toast } = TestBed.inject(UtilService);
  const done = vi.fn();
  const send = vi.fn(() => {
    throw new Error('after the request');
  });
  const find = async () => ({ ok: true, data: 'stored' }) as const;
  const { run } = TestBed.runInInjectionContext(() => action(() => ({ send, find }), { done }));
  await run();
  expect(toast()).toBe(CONNECTION_LOST);
  expect(log).toHaveBeenCalledWith(new Error('after the request'));
  // `find` now supplies the stored record, so `done` gets its data without a second `send`.
  await run();
  expect(send).toHaveBeenCalledTimes(1);
  expect(done).toHaveBeenCalledWith('stored');
});
