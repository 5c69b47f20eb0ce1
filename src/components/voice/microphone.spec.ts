import { Injector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { RECORDER, type Recorder } from '../../core/device/recorder';
import { Microphone } from './microphone';

function microphoneOf(recorder: Partial<Recorder>, load = async () => recorder): Microphone {
  return Injector.create({
    providers: [{ provide: RECORDER, useValue: load }, { provide: Microphone }],
    parent: TestBed.inject(Injector),
  }).get(Microphone);
}

afterEach(() => vi.useRealTimers());

it('a recording starts only after the previous recording is complete', async () => {
  const calls: string[] = [];
  const recorder = {
    start: async () => void calls.push('start'),
    stop: async () => ({ sound: new Blob(), seconds: calls.push('stop') }),
    cancel: async () => void calls.push('cancel'),
  };
  const first = microphoneOf(recorder);
  const second = microphoneOf(recorder);
  await first.start('');
  void first.finish('');
  await second.start('');
  expect(calls).toEqual(['start', 'stop', 'start']);
});

it.each([
  [1900, '说话时间太短'],
  [2000, '录音发送失败，请重试'],
])('if the recorder fails after %i ms, the message is "%s"', async (time, message) => {
  vi.useFakeTimers();
  const microphone = microphoneOf({ start: async () => undefined, stop: () => Promise.reject(new Error('broken')) });
  await microphone.start('');
  await vi.advanceTimersByTimeAsync(time);
  const finished = microphone.finish('录音发送失败，请重试');
  // Resets the measured time. The message must stay the same.
  void microphone.discard();
  await vi.advanceTimersByTimeAsync(500);
  expect(await finished).toMatchObject({ ok: false, message });
});

it('recording can be started again after the recorder’s code failed to load', async () => {
  const recorder = { start: async () => undefined, cancel: async () => undefined };
  const load = vi.fn(async () => recorder);
  const microphone = microphoneOf(recorder, load);
  load.mockRejectedValueOnce(new Error('offline'));
  expect([await microphone.start(''), await microphone.start('')]).toEqual([false, true]);
});

it('the screen stays on only while recording', async () => {
  let locks = 0;
  const request = async () => {
    locks++;
    return { release: async () => void locks-- };
  };
  vi.stubGlobal('navigator', Object.create(navigator, { wakeLock: { value: { request } } }));
  const nothing = async () => undefined;
  const microphone = microphoneOf({ start: nothing, pause: nothing, resume: nothing, cancel: nothing });
  const seen: number[] = [];
  for (const step of ['start', 'pause', 'resume', 'discard'] as const) {
    await microphone[step]('');
    seen.push(locks);
  }
  vi.unstubAllGlobals();
  expect(seen).toEqual([1, 0, 1, 0]);
});
