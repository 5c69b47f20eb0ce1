/*
 * Flattens groups and their answers into one list of rows and hands it to a list that can leave
 * out rows far from the screen. A group row folds its answers and, while the task is new, can fail
 * them all at once; an answer row is left to `AnswerRow`. Folding and results live in signals of
 * the groups and answers themselves, so `rows` and the switches follow each change without events
 * between the components.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { RowStretches } from '../../../components/lists/row-stretches.component';
import { UtilService } from '../../../core/dialogs/util.service';
import type { Answer } from './answer';
import { AnswerRow, isOpen } from './answer-row.component';
import type { OpenTask } from './open-task';
import type { Group } from './task-kind';

type Row = Group | Answer;

/**
 * Rows are told apart by this property alone, so `Answer` must not get a property named `answers`.
 */
const isGroup = (row: Row): row is Group => 'answers' in row;

/** The answers of a task, by group. There can be thousands, so most are rendered only near the screen. */
@Component({
  selector: 'app-answer-list',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AnswerRow, RowStretches],
  template: `
    <ng-template #line let-row>
      @if (asGroup(row); as group) {
        <div class="group">
          <button
            class="row unfolds"
            [attr.aria-expanded]="!group.folded()"
            (click)="group.folded.set(!group.folded())"
          >
            {{ group.parentArea() }} {{ group.label ?? group.name }}
          </button>
          @if (!showsResult()) {
          } @else if (task().facts.state === 'NEW') {
            <button
              role="switch"
              [attr.aria-label]="group.name + '通过'"
              [attr.aria-checked]="passes(group) || refusedGroup() === group"
              [disabled]="!task().editable()"
              (click)="judge(group)"
            ></button>
          } @else {
            <span class="tag" [class]="passes(group) ? 'green' : 'red'">{{ passes(group) ? '通过' : '未通过' }}</span>
          }
        </div>
      } @else {
        <app-answer-row [task]="task()" [answer]="row" [showsResult]="showsResult()" [byCode]="byCode()" />
      }
    </ng-template>
    <app-row-stretches [rows]="rows()" [height]="56" [template]="line" [alwaysRender]="isOpen" />
    @if (!rows().length) {
      <p class="empty">没有数据</p>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .group {
      display: flex;
      align-items: center;
      padding-inline-end: var(--edge);
      font-weight: 600;
    }
    .group > .row {
      flex: 1;
      width: auto;
    }
  `,
})
export class AnswerList {
  readonly task = input.required<OpenTask>();
  readonly groups = input.required<readonly Group[]>();
  readonly showsResult = input(true);
  readonly byCode = input(false);

  /** The failed group that the user has just tried to pass. Its switch turns on for a moment. */
  protected readonly refusedGroup = signal<Group | undefined>(undefined);
  private readonly util = inject(UtilService);

  /**
   * An unfolded group with three answers gives four rows, or three if it is a whole area or the
   * list is by code. A folded one gives just its own row.
   */
  protected readonly rows = computed<Row[]>(() =>
    this.groups().flatMap((group) => [
      ...(group.isWholeArea || this.byCode() ? [] : [group]),
      ...(group.folded() ? [] : group.answers),
    ]),
  );
  /**
   * Inside the arrow function, `isOpen` is the imported function, not this field. Group rows have
   * no finding, so they are sorted out first.
   */
  protected readonly isOpen = (row: Row) => !isGroup(row) && isOpen(row);

  protected asGroup(row: Row): Group | undefined {
    return isGroup(row) ? row : undefined;
  }

  /**
   * A group without answers passes.
   */
  protected passes({ answers }: Group): boolean {
    return !answers.some((answer) => answer.fails());
  }

  /** Fails a whole group. Failed answers can only be passed one by one. */
  protected judge(group: Group): void {
    // Unfolds in both cases, so that the user sees the new findings or the answers that the toast
    // is about.
    group.folded.set(false);
    if (this.passes(group)) return group.answers.forEach((answer) => answer.judge(false));
    this.util.presentToast('有检查项目未通过');
    // The template also checks the switch of this group, so it flips on and goes back after 500
    // ms, while the answers stay failed.
    this.refusedGroup.set(group);
    setTimeout(() => this.refusedGroup.set(undefined), 500);
  }
}
