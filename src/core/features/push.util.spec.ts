/*
 * Runs `initPush` with a fake push client and a fake badge that log to one array, so the order of
 * their calls can be compared whether `start` succeeds or throws.
 */
import { TestBed } from '@angular/core/testing';
import { BADGE } from '../device/badge';
import { PUSH } from '../device/push';
import { PushUtil } from './push.util';

it.each([
  ['asked for permission', true],
  ['failed', false],
])('sets the badge only after the push service has %s', async (_, starts) => {
  const calls: string[] = [];
  const client = {
    start: async () => {
      // Logs only after an await, so 'push' marks finished asynchronous work, not merely the call.
      await Promise.resolve();
      calls.push('push');
      if (!starts) throw new Error('no push service');
    },
    listen: () => undefined,
    registrationId: async () => null,
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: PUSH, useValue: async () => client },
      { provide: BADGE, useValue: async () => ({ set: async () => calls.push('badge') }) },
    ],
  });
  // Resolves even when `start` throws, because `initPush` catches the error.
  await TestBed.inject(PushUtil).initPush();
  expect(calls).toEqual(['push', 'badge']);
});
