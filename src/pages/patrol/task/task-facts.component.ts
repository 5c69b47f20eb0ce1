import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { StatePipe } from '../../../pipes/state.pipe';
import { taskTime, transText, type PatrolMember, type PatrolTask } from '../patrol';

/** What a task is, when it is due, and whose it is. */
@Component({
  selector: 'app-task-facts',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [StatePipe],
  template: `
    @let facts = task();
    <h2>
      <span class="grow">{{ facts.name }}</span>
      <span class="tag" [class]="facts.state === 'CHECKED' ? 'green' : 'orange'">{{ facts.state | state }}</span>
    </h2>
    <p>任务时间：{{ time() }}</p>
    <p>巡查时间段：{{ hours() }}</p>
    @if (choosing()) {
      <button class="row opens" (click)="choose.emit()">巡查人员：{{ names() }}</button>
    } @else {
      <p>巡查人员：{{ names() }}</p>
    }
    <ng-content />
  `,
  styles: `
    h2 {
      display: flex;
      align-items: center;
      gap: var(--gap);
      margin-bottom: 4px;
    }
    p {
      color: var(--text-soft);
    }
    .row {
      padding-inline: 0;
    }
  `,
  host: { class: 'card padded', style: 'display: block' },
})
export class TaskFacts {
  readonly task = input.required<PatrolTask>();
  readonly members = input.required<readonly PatrolMember[]>();
  /** A tap on the members chooses others. */
  readonly choosing = input(false);
  readonly choose = output();

  protected readonly time = computed(() => taskTime(this.task()));
  protected readonly hours = computed(() => transText(this.task().timeStr, this.task().type) || '无');
  protected readonly names = computed(() =>
    this.members()
      .filter(({ type }) => type === 'MEMBER')
      .map(({ user }) => user?.name)
      .join('、'),
  );
}
