/*
 * Edits a copy of one answer while another member's newer answer arrives for a second one, then
 * saves and checks both originals.
 */
import { TestBed } from '@angular/core/testing';
import { UtilService } from '../../../core/dialogs/util.service';
import { Page } from '../../../core/navigation/page';
import { Answer } from './answer';
import { editing } from './editing';
import type { OpenTask } from './open-task';

it('a newer answer of another member neither discards the user’s edits nor is overwritten', async () => {
  const failed = (id: string, text: string) =>
    new Answer({ id, name: '', fields: {} }, { passed: false, finding: { text } });
  const mine = failed('1', '旧');
  const theirs = failed('2', '旧');
  // Contains just the parts of a task that the test provides; the cast hides the rest from the
  // type check.
  const task = { editable: () => true, kind: { finding: {} }, lacksScore: () => false } as unknown as OpenTask;
  const page = {
    askBeforeLeaving: () => undefined,
    stepsBeforeSending: new Set(),
    readyToSend: async () => true,
    close: async () => undefined,
  };
  TestBed.configureTestingModule({
    providers: [
      { provide: Page, useValue: page },
      { provide: UtilService, useValue: {} },
    ],
  });
  const { copies, save } = TestBed.runInInjectionContext(() =>
    editing(
      () => task,
      () => [mine, theirs].filter((answer) => answer.fails()),
    ),
  );
  // Changes the copy only; `mine` still has its old text at this point.
  copies()[0]!.finding()!.text.set('新');
  // The new answer passes by default, so `theirs` drops out of the filtered list while the copies
  // are being edited.
  theirs.merge(new Answer(theirs.subject));
  await save();
  expect([mine.finding()?.text(), theirs.fails()]).toEqual(['新', false]);
});
