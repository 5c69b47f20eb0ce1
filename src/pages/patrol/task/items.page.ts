/*
 * Shows either the passed or the failed answers of a task and lets the user correct them. `edit`
 * holds copies of the matching answers, `groups` puts these copies back into the task's groups,
 * and `indicators` nests the groups once more for risk assessments. The template reads these
 * copies, so nothing on this page changes the task before `edit.save()`.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { parseScore } from '../../../components/finding/score';
import { PageHeader } from '../../../components/page/page-header.component';
import { Page } from '../../../core/navigation/page';
import type { Answer } from './answer';
import { AnswerList } from './answer-list.component';
import { editing } from './editing';
import type { OpenTask } from './open-task';
import { RiskItem } from './risk-item.component';
import { groupByIndicator, type Group } from './task-kind';

@Component({
  selector: 'app-patrol-items-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AnswerList, IonContent, PageHeader, RiskItem],
  template: `
    <ion-header [heading]="passed() ? '查看通过项' : '查看不通过项'">
      @if (task()?.editable()) {
        <button class="link" (click)="edit.save()">保存</button>
      }
    </ion-header>
    <ion-content>
      @if (!groups().length) {
        <p class="empty">没有数据</p>
      } @else if (task()!.facts.patrolType === 'SECURITY') {
        @for (indicator of indicators(); track indicator) {
          <section class="card">
            <button
              class="row unfolds"
              [attr.aria-expanded]="!indicator.folded()"
              (click)="indicator.folded.set(!indicator.folded())"
            >
              <h2>{{ indicator.name }}</h2>
            </button>
            @if (!indicator.folded()) {
              @for (group of indicator.groups; track group) {
                <button
                  class="row unfolds"
                  [attr.aria-expanded]="!group.folded()"
                  (click)="group.folded.set(!group.folded())"
                >
                  <h3>{{ group.name }}</h3>
                </button>
                @if (!group.folded()) {
                  @for (answer of group.answers; track answer) {
                    @if (!hasFullScore(answer)) {
                      <app-risk-item [task]="task()!" [answer]="answer" />
                    }
                  }
                }
              }
            }
          </section>
        }
      } @else {
        <app-answer-list [task]="task()!" [groups]="groups()" [showsResult]="false" />
      }
    </ion-content>
  `,
})
export class PatrolItemsPage {
  readonly page = inject<Page>(Page);
  readonly task = input<OpenTask>();
  readonly passed = input(false);

  /**
   * The filter keeps failed answers if `passed` is false, and the others if it is true. It runs
   * once, when the copies are made, so an answer that the user corrects from failed to passed
   * stays in `edit` and is still saved.
   */
  protected readonly edit = editing(
    this.task,
    () => this.task()?.answers.filter((answer) => answer.fails() !== this.passed()) ?? [],
    {
      show: (copy) => {
        // The lookup works by identity, because `groups` contains the copies themselves and not
        // the task's answers.
        const group = this.groups().find(({ answers }) => answers.includes(copy));
        group?.folded.set(false);
        // In a risk assessment, an item is rendered only if both its group and its indicator are
        // unfolded, so both are opened before the copy is shown.
        this.indicators()
          .find(({ groups }) => groups.includes(group!))
          ?.folded.set(false);
      },
    },
  );

  /** The groups with the editable copies of their answers. Leaves out empty groups. */
  protected readonly groups = computed<Group[]>(() => {
    // A copy and its original share the same `subject` object, which makes it a usable key.
    const copies = new Map(this.edit.copies().map((copy) => [copy.subject, copy]));
    return (this.task()?.groups ?? []).flatMap((group) => {
      const answers = group.answers.flatMap(({ subject }) => copies.get(subject) ?? []);
      // The new `folded` signal keeps folding on this page apart from the folding of the task's
      // own groups.
      return answers.length ? { ...group, answers, folded: signal(false) } : [];
    });
  });
  protected readonly indicators = computed(() => groupByIndicator(this.groups(), false));

  protected hasFullScore({ subject, point }: Answer): boolean {
    // The template hides such items. With a full score of 5, a score of 5 hides the item, while
    // 4.5 or no score keeps it visible.
    return parseScore(point()) === subject.fullScore;
  }
}
