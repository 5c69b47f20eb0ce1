import { computed, inject, linkedSignal, untracked } from '@angular/core';
import { pointOf } from '../../../components/finding/score';
import { UtilService } from '../../../core/dialogs/util.service';
import type { Answer } from './answer';
import type { OpenTask } from './open-task';
import type { Group } from './task-kind';

/** In milliseconds: so long the screen stands still between two things, and the user sees that it changes. */
const PAUSE = 300;

const unscored = ({ point }: Answer) => Number.isNaN(pointOf(point()));

/** Leads through what gets a score, one thing at a time, from the first without one. */
export function steps(task: () => OpenTask | undefined) {
  const util = inject(UtilService);
  const answers = () => task()?.answers ?? [];
  const at = linkedSignal({
    source: answers,
    computation: (all) => untracked(() => Math.max(0, all.findIndex(unscored))),
  });
  const current = computed(() => answers()[at()]);

  function move(by: 1 | -1): void {
    const to = at() + by;
    if (!answers()[to]) return;
    const uncover = util.presentLoading('');
    setTimeout(() => {
      uncover();
      at.set(to);
    }, PAUSE);
  }

  /** What keeps a member from moving on. */
  function lack(): string | undefined {
    const [open, answer] = [task(), current()];
    if (!open?.editable() || !answer) return undefined;
    return unscored(answer) ? '请填写分数' : answer.lack(open.kind.finding);
  }

  function next(): void {
    const missing = lack();
    if (missing) util.presentAlert(`${missing}！`);
    else move(1);
  }

  function show(answer: Answer): void {
    at.set(answers().indexOf(answer));
  }

  return {
    at,
    current,
    group: computed(() => task()?.groups.find(({ answers }) => answers.includes(current()!))),
    back: () => move(-1),
    next,
    /** After the full score there is nothing more to say. */
    scored: () => {
      const answer = current();
      if (answer && pointOf(answer.point()) === answer.about.full) next();
    },
    show,
    /** Shows what is still open in an indicator, or else its first item. */
    goTo({ answers }: Group): void {
      const form = task()!.kind.finding;
      const answer = answers.find(unscored) ?? answers.find((one) => one.lack(form)) ?? answers[0];
      if (answer) show(answer);
    },
  };
}
