import { Injector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { RECORDER } from '../../core/device/recorder';
import { Microphone } from './microphone';

it('a recording waits until the last word of the one before is taken', async () => {
  const calls: string[] = [];
  const recorder = {
    start: async () => void calls.push('start'),
    stop: async () => ({ sound: new Blob(), seconds: calls.push('stop') }),
    cancel: async () => void calls.push('cancel'),
  };
  const microphone = () =>
    Injector.create({
      providers: [{ provide: RECORDER, useValue: async () => recorder }, { provide: Microphone }],
      parent: TestBed.inject(Injector),
    }).get(Microphone);
  const [first, second] = [microphone(), microphone()];
  await first.start('');
  void first.finish();
  await second.start('');
  expect(calls).toEqual(['start', 'stop', 'start']);
});
