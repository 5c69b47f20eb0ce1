/*
 * Gives a page working copies of answers, so that its edits reach the shared task only when `save`
 * runs. A map from copy to original drives this: its keys are what the page shows and checks, its
 * values are what `save` overwrites. The copies are made at the first read and then kept, so that
 * read must come after the page's inputs are set.
 */
import { computed, effect, inject, untracked } from '@angular/core';
import { waitForUploads } from '../../../components/media/uploads';
import { UtilService } from '../../../core/dialogs/util.service';
import { Page } from '../../../core/navigation/page';
import type { Answer } from './answer';
import type { OpenTask } from './open-task';

/** Lets a page edit copies of answers. `save` writes them back and closes the page. */
export function editing(
  task: () => OpenTask | undefined,
  answers: () => readonly Answer[],
  options: { prepare?: (copy: Answer) => void; show?: (copy: Answer) => void } = {},
) {
  const page = inject(Page);
  const util = inject(UtilService);
  // Uses `untracked`, because new copies would discard the user's edits.
  const copies = computed(() =>
    untracked(() => {
      const copyOf = (answer: Answer) => {
        const copy = answer.copy();
        // `save` writes back prepared copies even if `changed()` is false for them.
        options.prepare?.(copy);
        copy.markSaved();
        return copy;
      };
      return new Map(answers().map((answer) => [copyOf(answer), answer]));
    }),
  );
  const all = () => [...copies().keys()];

  function show(copy: Answer): void {
    options.show?.(copy);
    copy.show();
  }

  // Stops at the first copy that lacks a score or other input and writes nothing back, so the task
  // never receives half of the edits.
  async function save(): Promise<void> {
    const form = task()!.kind.finding;
    const missingInput = (copy: Answer) => (task()!.lacksScore(copy) ? '您有项目未评分' : copy.missingInput(form));
    const incomplete = all().find(missingInput);
    if (incomplete) {
      util.presentAlert(missingInput(incomplete)!);
      show(incomplete);
    } else if (await page.readyToSend()) {
      // An unchanged copy could overwrite another member's newer answer.
      for (const [copy, answer] of copies()) if (options.prepare || copy.changed()) answer.copyFrom(copy);
      await page.close();
    }
  }

  waitForUploads(
    () => all().flatMap((copy) => copy.currentFinding() ?? []),
    (finding) => show(all().find((copy) => copy.currentFinding() === finding)!),
  );
  effect(() =>
    page.askBeforeLeaving(
      task()?.editable()
        ? async () => {
            if (!all().some((copy) => copy.changed())) return true;
            const keep = await util.askYesOrNo('是否保存当前修改');
            // `save` closes the page itself, so this callback allows leaving only after a clear
            // no.
            if (keep) void save();
            return keep === false;
          }
        : undefined,
    ),
  );
  return { copies: computed(all), save };
}
