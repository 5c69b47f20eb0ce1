/*
 * Shows one answer as a line with its result and, below it, the finding of a failed answer or the
 * remark of a passed one. The buttons call methods of the `Answer`, whose signals then decide what
 * is shown, so the row keeps no state of its own. `isOpen` is shared with the answer list, which
 * has to know the rows with more than one line.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { FindingBox } from '../../../components/finding/finding.component';
import type { Answer } from './answer';
import type { OpenTask } from './open-task';

/** The answer about one area, item or device. Failed answers have a finding, and passed ones can have a remark. */
@Component({
  selector: 'app-answer-row',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FindingBox],
  template: `
    @let one = answer();
    @let failed = one.fails();
    <div class="row">
      <span class="grow">
        {{ byCode() ? one.subject.code : one.subject.name }}
        @if (one.subject.code && !byCode()) {
          <small class="soft cut">{{ one.subject.code }} {{ one.subject.areaName }}</small>
        }
      </span>
      @if (!failed && task().editable() && !one.remarkShown()) {
        <button class="link" (click)="one.showRemark(true)">补充描述</button>
      }
      @if (!showsResult()) {
      } @else if (task().facts.state === 'NEW') {
        <button
          role="switch"
          [attr.aria-label]="(one.subject.code ?? one.subject.name) + '通过'"
          [attr.aria-checked]="!failed"
          [disabled]="!task().editable()"
          (click)="judge(failed)"
        ></button>
      } @else {
        <span class="tag" [class]="failed ? 'red' : 'green'">{{ failed ? '未通过' : '通过' }}</span>
      }
    </div>
    @if (shownFinding(); as found) {
      <app-finding
        [finding]="found"
        [form]="failed ? task().kind.finding : task().kind.remark"
        [readonly]="!task().editable()"
      />
      @if (!failed && task().editable()) {
        <button class="link" (click)="one.showRemark(false)">收起</button>
      }
    }
  `,
  styles: `
    :host {
      display: block;
      border-bottom: 1px solid var(--line);
      background: var(--surface);
    }
    small {
      display: block;
      font-size: var(--small);
    }
    app-finding + .link {
      display: block;
      margin-inline: auto;
    }
  `,
})
export class AnswerRow {
  readonly task = input.required<OpenTask>();
  readonly answer = input.required<Answer>();
  readonly showsResult = input(true);
  /** Whether to show codes instead of names, for lists of one kind of device. */
  readonly byCode = input(false);

  /**
   * A remark that the user has collapsed still exists in the answer, so `isOpen` has to be asked
   * before reading it.
   */
  protected readonly shownFinding = computed(() =>
    isOpen(this.answer()) ? this.answer().currentFinding() : undefined,
  );

  /**
   * The switch passes in the current `failed` value, which turns the result round: a failed answer
   * gets `true` and passes.
   */
  protected judge(passed: boolean): void {
    this.answer().judge(passed);
    // Has to follow `judge`, which creates the finding of an answer that fails for the first time.
    if (!passed) this.answer().finding()?.scrollRequest.set('new');
  }
}

/** Whether the answer shows its finding or remark. */
export function isOpen(answer: Answer): boolean {
  // `judge` resets `remarkShown`, so an answer that has just been passed is closed until its
  // remark is opened.
  return answer.fails() || answer.remarkShown();
}
