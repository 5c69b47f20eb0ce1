/*
 * Draws an inspection as a card with its name, publisher, note, period and two state tags. The
 * tags are looked up in the tables of `states.ts`, and the label of the main button comes from the
 * rules of `getTaskControl`, so everything follows from `task`. The row opens nothing itself: it
 * emits whether to open read-only, and the parent navigates. Lists give rows the fixed
 * `TASK_HEIGHT`, so long texts are cut and the note is limited to two lines.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, input, output } from '@angular/core';
import type { CheckMainTask } from './bureau.service';
import { JOIN_STATES, TASK_STATES } from './states';
import { getTaskControl } from './task-control';

/** In pixels, including the space above the row. */
export const TASK_HEIGHT = 244;

/** An inspection in a list. Only the main button opens it for editing. */
@Component({
  selector: 'app-task-row',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe],
  template: `
    <article>
      <button class="about" (click)="opened.emit(true)">
        <strong class="cut">{{ task().name }}</strong>
        <span class="cut">{{ task().publishDomainInfo?.name || '系统发布' }}</span>
        <span class="note">{{ task().note }}</span>
        <span
          >起止时间：{{ task().startTime | date: 'yy年MM月dd日' }} ~ {{ task().endTime | date: 'yy年MM月dd日' }}</span
        >
        <span class="states">
          @for (state of states(); track state.name) {
            {{ state.name }}
            @if (state.tag; as tag) {
              <span class="tag" [class]="tag[1]">{{ tag[0] }}</span>
            }
          }
        </span>
      </button>
      <footer>
        <button class="second" (click)="opened.emit(true)">查看</button>
        <button class="main" (click)="opened.emit(false)">{{ action() }}</button>
      </footer>
    </article>
  `,
  styles: `
    :host {
      display: block;
      padding: 10px var(--edge) 0;
    }
    article {
      display: flex;
      flex-direction: column;
      height: 100%;
      border-radius: var(--round);
      background: var(--surface);
    }
    .about {
      display: grid;
      flex: 1;
      align-content: start;
      gap: 4px;
      width: 100%;
      padding: var(--gap) var(--edge) 0;
      color: var(--text-soft);
      font-size: var(--small);
      text-align: start;
    }
    strong {
      color: var(--text);
      font-size: var(--normal);
    }
    .note {
      display: -webkit-box;
      overflow: hidden;
      -webkit-box-orient: vertical;
      -webkit-line-clamp: 2;
    }
    .states {
      display: flex;
      align-items: center;
      gap: 8px;
    }
    footer {
      display: flex;
      gap: var(--gap);
      padding: 0 var(--edge) var(--gap);
    }
  `,
})
export class TaskRow {
  readonly task = input.required<CheckMainTask>();
  /** Emits true to open the inspection read-only. */
  readonly opened = output<boolean>();

  /**
   * A state missing from the tables gives an undefined tag, and the template then shows the name
   * alone. The names also serve as track keys, so they must differ.
   */
  protected readonly states = computed(() => [
    { name: '检查状态', tag: TASK_STATES[this.task().taskState] },
    { name: '参与状态', tag: JOIN_STATES[this.task().joinState] },
  ]);
  /**
   * The two table states are left out and become ''. The label doesn't depend on them: START with
   * JOIN falls through to the last JOIN rule, whose label is the same as in the others.
   */
  protected readonly action = computed(() => getTaskControl(this.task().taskState, this.task().joinState).taskTxt);
}
