/*
 * Shows the name, state, times and members of a task in a box that can be folded. It only derives
 * texts from its inputs and keeps no state of its own. The parent decides how it starts and
 * whether the members can be tapped, and can add its own content below the facts.
 */
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { StatePipe } from '../../../pipes/state.pipe';
import { taskTime, transText, type PatrolMember, type PatrolTask } from '../patrol';

/**
 * `choosing` overrides `folded`, because the button for the members must be visible to be of use.
 * After that, the `details` element folds and unfolds by itself.
 */
@Component({
  selector: 'app-task-facts',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [StatePipe],
  template: `
    @let facts = task();
    <details [open]="!folded() || choosing()">
      <summary class="row unfolds">
        <h2 class="grow">{{ facts.name }}</h2>
        <span class="tag" [class]="facts.state === 'CHECKED' ? 'green' : 'orange'">{{ facts.state | state }}</span>
      </summary>
      <div>
        <p>任务时间：{{ time() }}</p>
        <p>巡查时间段：{{ hours() }}</p>
        @if (choosing()) {
          <button class="row opens" (click)="choose.emit()">巡查人员：{{ names() }}</button>
        } @else {
          <p>巡查人员：{{ names() }}</p>
        }
        <ng-content />
      </div>
    </details>
  `,
  styles: `
    summary {
      cursor: pointer;
    }
    summary::after {
      margin-inline-start: 0;
    }
    div {
      padding: 0 var(--edge) var(--gap);
      color: var(--text-soft);
    }
    .opens {
      padding-inline: 0;
      color: var(--text);
    }
  `,
  host: { class: 'card', style: 'display: block' },
})
export class TaskFacts {
  readonly task = input.required<PatrolTask>();
  readonly members = input.required<readonly PatrolMember[]>();
  /** Whether to show only the name and state at first. */
  readonly folded = input(false);
  /** Whether a tap on the members emits `choose`. */
  readonly choosing = input(false);
  readonly choose = output();

  protected readonly time = computed(() => taskTime(this.task()));
  protected readonly hours = computed(() => transText(this.task().timeStr, this.task().type) || '无');
  /**
   * Members of other types are left out. For an entry without a user, `join` inserts an empty text
   * and not "undefined".
   */
  protected readonly names = computed(() =>
    this.members()
      .filter(({ type }) => type === 'MEMBER')
      .map(({ user }) => user?.name)
      .join('、'),
  );
}
