/*
 * Checks that `closeWhenRefused` reacts to a refusal only once its page is in front, using stubs
 * whose `front` signal the test controls.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { expect, test, vi } from 'vitest';
import { UtilService } from '../../core/dialogs/util.service';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';
import { closeWhenRefused } from './loaded';

test('a page whose data is refused waits until it is in front, then shows the error and closes', () => {
  const page = { closeSoon: vi.fn(), leaving: () => false };
  const front = signal<unknown>('a sheet above the page');
  const httpError = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: NavService, useValue: { front } },
      { provide: Page, useValue: page },
      { provide: UtilService, useValue: { httpError } },
    ],
  });
  TestBed.runInInjectionContext(() => closeWhenRefused({ refusalCode: signal(1004) }));
  // Runs the effect once while another page is in front. Without this tick, the two negative
  // checks would pass even if the effect ignored `front`.
  TestBed.tick();
  expect(httpError).not.toHaveBeenCalled();
  expect(page.closeSoon).not.toHaveBeenCalled();
  // The effect compares by identity, so this must be the same object that is provided as `Page`.
  front.set(page);
  TestBed.tick();
  expect(httpError).toHaveBeenCalledExactlyOnceWith(1004);
  expect(page.closeSoon).toHaveBeenCalledOnce();
});
