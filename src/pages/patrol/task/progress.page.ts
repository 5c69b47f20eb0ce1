/*
 * Shows how far a risk assessment has come and lets the user pick where to continue. `groups`
 * comes from the shared task, `doneCount` and the tags both rely on `isDone`, and `indicators`
 * arranges the same groups under their headings. A tap on a group closes the page with that group
 * as its result.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../../components/page/page-header.component';
import { Page } from '../../../core/navigation/page';
import type { OpenTask } from './open-task';
import { groupByIndicator, type Group } from './task-kind';

/** Page with the progress of a risk assessment. The page returns the second-level indicator that the user taps. */
@Component({
  selector: 'app-patrol-progress-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeader],
  template: `
    <ion-header heading="安全稳定风险评估项" />
    <ion-content>
      <p class="card padded">巡查进度：{{ doneCount() }}/{{ groups().length }}</p>
      @for (indicator of indicators(); track indicator) {
        <section class="card">
          <button
            class="row unfolds"
            [attr.aria-expanded]="!indicator.folded()"
            (click)="indicator.folded.set(!indicator.folded())"
          >
            {{ indicator.name }}
          </button>
          @if (!indicator.folded()) {
            @for (group of indicator.groups; track group) {
              <button class="row" (click)="page.close(group)">
                <span class="grow">{{ group.name }}</span>
                <span class="tag" [class]="isDone(group) ? 'green' : 'orange'">
                  {{ isDone(group) ? '已完成' : '未完成' }}
                </span>
              </button>
            }
          }
        </section>
      } @empty {
        <p class="empty">没有数据</p>
      }
    </ion-content>
  `,
})
export class PatrolProgressPage {
  readonly page = inject<Page<Group>>(Page);
  readonly task = input<OpenTask>();

  protected readonly groups = computed(() => this.task()?.groups ?? []);
  /**
   * Counts groups, not answers: if one of three groups still has an unfinished answer, the page
   * shows 2/3.
   */
  protected readonly doneCount = computed(() => this.groups().filter((group) => this.isDone(group)).length);
  protected readonly indicators = computed(() => groupByIndicator(this.groups(), true));

  protected isDone({ answers }: Group): boolean {
    // A group without answers counts as done, because `every` is true for an empty list. `task()`
    // is set here, since without a task there are no groups to check.
    return answers.every((answer) => this.task()!.isDone(answer));
  }
}
