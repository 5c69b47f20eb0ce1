import { computed, inject, linkedSignal, untracked } from '@angular/core';
import { parseScore } from '../../../components/finding/score';
import { UtilService } from '../../../core/dialogs/util.service';
import type { Answer } from './answer';
import type { OpenTask } from './open-task';
import type { Group } from './task-kind';

/** How long a cover is shown between two answers, in milliseconds. It makes the change visible. */
const PAUSE = 300;

const unscored = ({ point }: Answer) => Number.isNaN(parseScore(point()));

/** Shows the answers of a risk assessment one at a time, beginning with the first without a score. */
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

  /** Returns a message if the current answer is incomplete. */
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
    /** Goes on to the next answer after a full score, which needs no finding. */
    scored: () => {
      const answer = current();
      if (answer && parseScore(answer.point()) === answer.subject.full) next();
    },
    show,
    /** Shows the first incomplete answer of an indicator, or its first answer if all are complete. */
    goTo({ answers }: Group): void {
      const form = task()!.kind.finding;
      const answer = answers.find(unscored) ?? answers.find((one) => one.lack(form)) ?? answers[0];
      if (answer) show(answer);
    },
  };
}
