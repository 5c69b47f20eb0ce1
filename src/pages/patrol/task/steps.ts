import { computed, inject, linkedSignal, untracked } from '@angular/core';
import { parseScore } from '../../../components/finding/score';
import { UtilService } from '../../../core/dialogs/util.service';
import type { Answer } from './answer';
import type { OpenTask } from './open-task';
import type { Group } from './task-kind';

/** A short cover between two answers makes the change visible. */
const COVER_MS = 300;

const isUnscored = ({ point }: Answer) => Number.isNaN(parseScore(point()));

/** Steps through the answers of a risk assessment, from the first without a score. */
export function steps(task: () => OpenTask | undefined) {
  const util = inject(UtilService);
  const answers = () => task()?.answers ?? [];
  const index = linkedSignal({
    source: answers,
    computation: (all) => untracked(() => Math.max(0, all.findIndex(isUnscored))),
  });
  const current = computed(() => answers()[index()]);

  function move(by: 1 | -1): void {
    const to = index() + by;
    if (!answers()[to]) return;
    const uncover = util.presentLoading('');
    setTimeout(() => {
      uncover();
      index.set(to);
    }, COVER_MS);
  }

  function missingInput(): string | undefined {
    const open = task();
    const answer = current();
    if (!open?.editable() || !answer) return undefined;
    return isUnscored(answer) ? '请填写分数' : answer.missingInput(open.kind.finding);
  }

  function next(): void {
    const message = missingInput();
    if (message) util.presentAlert(`${message}！`);
    else move(1);
  }

  function show(answer: Answer): void {
    index.set(answers().indexOf(answer));
  }

  return {
    index,
    current,
    group: computed(() => task()?.groups.find(({ answers }) => answers.includes(current()!))),
    back: () => move(-1),
    next,
    /** An answer with a full score needs no finding. */
    continueAfterFullScore: () => {
      const answer = current();
      if (answer && parseScore(answer.point()) === answer.subject.fullScore) next();
    },
    show,
    /** Shows an incomplete answer of the indicator, or else its first. */
    goTo({ answers }: Group): void {
      const form = task()!.kind.finding;
      const answer = answers.find(isUnscored) ?? answers.find((one) => one.missingInput(form)) ?? answers[0];
      if (answer) show(answer);
    },
  };
}
