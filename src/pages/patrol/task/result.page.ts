/*
 * Sums up a task and submits it. `lines` derives the rows of the summary from the answers, and
 * `openAnswers` leads from a row to the answers behind it. For a checked task, the page shows the
 * stored problems and suggestion; otherwise, the user enters them here, directly into the shared
 * task. Submitting runs from `submit` through `send` to `submitAnswers`, which may save a draft
 * first, and success closes both the detail page and this one.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonFooter } from '@ionic/angular/ion-footer';
import { parseScore } from '../../../components/finding/score';
import { waitForUploads } from '../../../components/media/uploads';
import { PageHeader } from '../../../components/page/page-header.component';
import { UtilService } from '../../../core/dialogs/util.service';
import { NavService } from '../../../core/navigation/nav.service';
import { Page } from '../../../core/navigation/page';
import { ProfileService } from '../../../core/profile.service';
import { action } from '../../../core/requests/action';
import { accAdd } from '../../../core/texts/texts';
import type { Answer } from './answer';
import type { OpenTask } from './open-task';
import { INCOMPLETE_PROBLEM, Problems } from './problems.component';
import { TaskFacts } from './task-facts.component';
import { TaskService } from './task.service';

/**
 * A row of the summary. Without `opens`, its button is disabled.
 */
interface Line {
  name: string;
  value: string;
  /** What a tap opens: the failed answers (`View`) or the passed ones. */
  opens?: 'View' | 'Passed';
}

/**
 * Returns 0 for an empty list.
 */
const sum = (answers: readonly Answer[], of: (answer: Answer) => number) =>
  answers.reduce((total, answer) => accAdd(total, of(answer)), 0);

@Component({
  selector: 'app-patrol-result-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonFooter, PageHeader, Problems, TaskFacts],
  template: `
    <ion-header heading="巡查结果" />
    <ion-content>
      @if (task(); as open) {
        @if (open.facts.state === 'CHECKED') {
          <app-task-facts [task]="open.facts" [members]="open.members()">
            @if (open.facts.patrolType !== 'SECURITY') {
              <p>备注：{{ open.facts.remark || '无' }}</p>
            }
          </app-task-facts>
        }
        <section class="card">
          <h2 class="block">巡查结果</h2>
          @for (line of lines(); track line.name) {
            <button class="row" [class.opens]="line.opens" [disabled]="!line.opens" (click)="openAnswers(open, line)">
              <span class="name">{{ line.name }}</span>
              <span>{{ line.value }}</span>
              @if (line.opens) {
                <span class="value">{{ line.opens === 'View' ? '查看不通过项' : '查看通过项' }}</span>
              }
            </button>
          }
        </section>
        @if (open.facts.state === 'CHECKED') {
          <section class="card">
            <h2 class="block">其他问题：</h2>
            <p class="block">{{ open.facts.other || '暂无' }}</p>
          </section>
          <section class="card">
            <h2 class="block">巡查建议：</h2>
            <p class="block">{{ open.facts.suggestion || '暂无' }}</p>
          </section>
        } @else {
          <app-problems [task]="open" />
          <section class="card">
            <h2 class="block">巡查建议：</h2>
            <div class="block">
              <textarea
                rows="4"
                aria-label="巡查建议"
                placeholder="巡查建议内容"
                [value]="open.suggestion()"
                (input)="open.suggestion.set($any($event.target).value)"
              ></textarea>
            </div>
          </section>
        }
      } @else {
        <p class="empty">没有数据</p>
      }
    </ion-content>
    @if (task()?.editable()) {
      <ion-footer class="actions">
        <button class="main" [disabled]="submit.busy()" (click)="submit.run()">确认提交</button>
      </ion-footer>
    }
  `,
  styles: `
    .value {
      color: var(--blue);
    }
    p {
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
  `,
})
export class PatrolResultPage {
  readonly page = inject<Page>(Page);
  readonly task = input<OpenTask>();

  private readonly nav = inject(NavService);
  private readonly profile = inject(ProfileService);
  private readonly tasks = inject(TaskService);
  private readonly util = inject(UtilService);

  /**
   * Recomputes when a correction on another page changes an answer, because it reads the answers'
   * signals through the shared task.
   */
  protected readonly lines = computed<Line[]>(() => {
    const task = this.task();
    if (!task) return [];
    const { answers, facts } = task;
    const all = answers.length;
    const failed = task.failures().length;
    // A row opens a page only if that page would have something to show.
    const failedPage = failed ? 'View' : undefined;
    const passedPage = all > failed ? 'Passed' : undefined;
    switch (facts.patrolType) {
      case 'DEVICE':
        // `deviceCount` can differ from the number of answers, which is used only if the count is
        // missing. With a count of 12, 10 answers and 3 failures, the rows show 12, 7 and 3.
        return [
          { name: '巡查设备数量：', value: `${facts.deviceCount ?? all} 个` },
          { name: '正常设备：', value: `${all - failed} 个`, opens: passedPage },
          { name: '问题设备：', value: `${failed} 个`, opens: failedPage },
        ];
      case 'SECURITY':
        // Has no row for passed items. For two items worth 5 points each, one scored 4.5 and the
        // other not scored, the total is 10 and the result 9.5.
        return [
          { name: '评分项：', value: `${all}项` },
          { name: '不通过项：', value: `${failed} 项`, opens: failedPage },
          { name: '巡查总分：', value: `${sum(answers, ({ subject }) => subject.fullScore!)}` },
          // A missing score counts as the full score.
          {
            name: '巡查得分：',
            value: `${sum(answers, ({ subject, point }) => {
              const given = parseScore(point());
              return Number.isNaN(given) ? subject.fullScore! : given;
            })}`,
          },
        ];
      default:
        // Covers the patrol types without a case of their own.
        return [
          { name: '巡查项：', value: `${all} 项` },
          { name: '通过项：', value: `${all - failed} 项`, opens: passedPage },
          { name: '不通过项：', value: `${failed} 项`, opens: failedPage },
        ];
    }
  });

  protected readonly submit = action(() => this.send(this.task()!), {
    // `problemsReady` also unfolds the first incomplete problem and scrolls to it, so the message
    // appears together with its cause. An empty new problem doesn't block the submission.
    validate: () => (this.task()!.problemsReady() ? undefined : INCOMPLETE_PROBLEM),
    cover: '正在提交',
    // A function, because the task input isn't set yet when this field is initialized.
    changes: () => this.task()!.kind.changes,
    done: async () => {
      const message = '上报的不通过项可在对应的上报应用类型页面中查看处理进度';
      // With `backdropDismiss` off, a tap beside the dialog doesn't close it, and the pages stay
      // open until the dialog has been answered.
      await this.util.ask({ header: '巡查完成', message, ok: '确认', backdropDismiss: false });
      // Closes the detail page first. Otherwise, it would appear for a moment.
      await this.task()!.page.close();
      await this.page.close();
    },
  });

  /**
   * The name of the target page is built from `kind.page`. If that is `PatrolResult`, rows of both
   * sorts lead to `PatrolResultViewPage`; for other kinds, passed answers have a page ending in
   * `PassedPage`.
   */
  protected openAnswers({ kind }: OpenTask, { opens }: Line): void {
    const task = this.task();
    if (opens === 'Passed' && kind.page !== 'PatrolResult') void this.nav.push(`${kind.page}PassedPage`, { task });
    else void this.nav.push(`${kind.page}ViewPage`, { task });
  }

  constructor() {
    // Watches only the findings of problems, because those are the ones that can be edited on this
    // page.
    waitForUploads(
      () => this.task()?.problemFindings() ?? [],
      (finding) => this.task()!.showProblem(finding),
    );
  }

  private send(task: OpenTask) {
    // Takes in a completed problem that the user hasn't confirmed. The result is ignored, because
    // false only means that there was nothing to move.
    task.addProblem();
    return this.tasks.send(task, () => this.submitAnswers(task));
  }

  /** Saves a draft with the remarks on passed answers, and then submits the task. */
  private async submitAnswers(task: OpenTask) {
    // Missing scores don't stop the submission here, in line with the summary, which counts them
    // as full scores.
    const incomplete = task.firstIncomplete();
    // Returns undefined after the alert, so neither the draft nor the submission is sent.
    if (incomplete) return void this.util.presentAlert(incomplete.message);
    // Submissions of device tasks contain only failed devices, so remarks on passed ones would be
    // lost without this draft.
    const draft = task.kind.answersToSaveFirst(task.groups);
    const saved = draft.length ? await this.tasks.saveDraft(task, draft) : undefined;
    // A failed draft ends the process with its own result. Submitting anyway would finish the task
    // without those remarks.
    if (saved && !saved.ok) return saved;
    return this.tasks.submit(task, this.profile.user()?.phone ?? '');
  }
}
