import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import { StatePipe } from '../../../pipes/state.pipe';
import { dayText, formartPatrolName, taskTime, transText, type PatrolTask } from '../patrol';

@Component({
  selector: 'app-patrol-task-row',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [StatePipe],
  template: `
    <button class="card opened" (click)="opened.emit()">
      <span class="head">
        <strong class="grow">{{ task().name }}</strong>
        <span class="tag" [class]="task().state === 'CHECKED' ? 'green' : 'orange'">{{ task().state | state }}</span>
      </span>
      @if (todo() === 'schools') {
        <span>学校：{{ task().school?.name }}</span>
      }
      @if (task().patrolType === 'AREA' && task().area?.length) {
        <span>区域：{{ areas() }}</span>
      } @else if (task().patrolType === 'SECURITY' && task().patrolSecurity?.length) {
        <span>{{ indicators() }}</span>
      }
      @if (time(); as time) {
        <span>任务时间: {{ time }}</span>
      }
      @if (hours(); as hours) {
        <span>巡查时间段：{{ hours }}</span>
      }
    </button>
  `,
  styleUrl: './row.css',
})
export class PatrolTaskRow {
  readonly task = input.required<PatrolTask>();
  /** Set in lists of to-dos. "schools" shows the school of each task. */
  readonly todo = input<'' | 'school' | 'schools'>('');
  readonly opened = output();

  /**
   * Joins the names for display, such as "A、B". The template uses it only for tasks of the type
   * 'AREA' that have at least one area.
   */
  protected readonly areas = computed(() =>
    this.task()
      .area?.map(({ name }) => name)
      .join('、'),
  );
  protected readonly indicators = computed(() => formartPatrolName(this.task().patrolSecurity));
  /** As a to-do, a special task shows only its own day, not all days of its plan. */
  protected readonly time = computed(() => {
    const task = this.task();
    // The default '' counts as false, so ordinary lists take `taskTime` for special tasks too.
    return this.todo() && task.type === 'SPECIAL' ? dayText(task.endDate) : taskTime(task);
  });
  protected readonly hours = computed(() => {
    // `transText` returns '' when there is no readable schedule. A to-do then shows '无', while in
    // other lists the empty text makes the template leave out the line.
    return transText(this.task().timeStr, this.task().type) || (this.todo() ? '无' : '');
  });
}
