/*
 * Displays a leave with its pictures, its remark and the steps of its approval, for both the
 * applicant and the approver. Everything is derived from the detail input through computed
 * signals, so a new detail, such as one with a changed state, updates the whole view. The viewer
 * input selects an entry of VIEWS, which covers the few points where the two views differ. Texts
 * and colours of the states come from STATES, both for the leave and for its steps.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { MediaDisplayComponent } from '../../components/media/media-display.component';
import { Lines, type Line } from '../../components/records/lines.component';
import { Avatar } from '../../components/rows/avatar.component';
import { minuteOf } from '../../core/texts/days';
import { STATES, isSick, isWithdrawn, categoryOf, stepsOf, type NamedStep } from './leave';
import { picturesOf, type Leave, type LeaveDetail } from './leave.service';

/** The differences between the views of the applicant and the approver. */
interface View {
  /**
   * Gets both the step and the leave, because the two views take the photo from different places.
   */
  photoOf: (step: NamedStep, leave: Leave) => string | undefined;
  /**
   * Shown if the applicant withdrew the leave. `Leave.remark` isn't shown then, because any remark is about an earlier
   * submission.
   */
  withdrawn?: Line;
}

/**
 * The applicant sees the photo of each step, whereas the approver sees the leave's photo at every
 * step. Without a withdrawn line, the applicant gets no remark section for a leave that was
 * withdrawn.
 */
const VIEWS = {
  applicant: { photoOf: ({ photo }) => photo },
  approver: { photoOf: (_, { photo }) => photo, withdrawn: ['撤销说明', '无'] },
} satisfies Record<string, View>;

@Component({
  selector: 'app-leave-view',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Avatar, Lines, MediaDisplayComponent],
  template: `
    <section class="card padded">
      <header>
        <app-avatar [src]="leave().photo" />
        <h2 class="grow">{{ leave().name }}</h2>
        @if (states[leave().state]; as state) {
          <span class="tag" [class]="state[1]">{{ state[0] }}</span>
        }
      </header>
      <app-lines [lines]="lines()" />
      @if (pictures().length) {
        <app-media-display assumeMedia [urls]="pictures()" />
      }
    </section>
    @if (remark(); as line) {
      <section class="card padded">
        <app-lines [lines]="[line]" />
      </section>
    }
    @if (steps().length) {
      <section class="card padded">
        <h3>审批流程：</h3>
        <ol>
          @for (step of steps(); track $index) {
            <li [class]="states[step.state]?.[1]">
              <app-avatar [src]="view().photoOf(step, leave())" />
              <span class="grow">
                {{ step.name }} · <strong>{{ states[step.state]?.[0] }}</strong>
                <time class="soft small">{{ minuteOf(step.createTime, 'MM/dd HH:mm') }}</time>
              </span>
            </li>
          }
        </ol>
      </section>
    }
  `,
  styles: `
    section {
      display: grid;
      gap: var(--gap);
    }
    header,
    li {
      display: flex;
      align-items: center;
      gap: var(--gap);
    }
    ol {
      display: grid;
      gap: var(--edge);
      margin: 0;
      padding: 0;
    }
    li {
      position: relative;
      --mark: var(--text-soft);
    }
    li::before {
      content: '';
      flex: none;
      width: 12px;
      height: 12px;
      border-radius: 50%;
      background: var(--mark);
    }
    /* Connects the dots of two steps. */
    li + li::after {
      content: '';
      position: absolute;
      bottom: calc(50% + 10px);
      left: 5px;
      width: 2px;
      height: calc(100% + var(--edge) - 20px);
      background: var(--line);
    }
    .orange {
      --mark: var(--orange);
    }
    .green {
      --mark: var(--green);
    }
    .red {
      --mark: var(--red);
    }
    li strong {
      color: var(--mark);
    }
    time {
      display: block;
    }
  `,
})
export class LeaveView {
  readonly detail = input.required<LeaveDetail>();
  readonly viewer = input.required<keyof typeof VIEWS>();

  /**
   * The View annotation makes withdrawn readable for both viewers, although just the approver's
   * entry has it.
   */
  protected readonly view = computed((): View => VIEWS[this.viewer()]);
  protected readonly leave = computed(() => this.detail().vacateInfo);
  protected readonly steps = computed(() => stepsOf(this.detail()));
  protected readonly pictures = computed(() => picturesOf(this.detail().picList));
  /**
   * The disease gets an empty text unless the leave is a sick leave, even if the detail contains
   * one.
   */
  protected readonly lines = computed((): Line[] => {
    const leave = this.leave();
    return [
      ['请假类型', categoryOf(leave)],
      ['病症', isSick(leave) ? this.detail().disease?.name : ''],
      ['开始时间', minuteOf(leave.startTime)],
      ['结束时间', minuteOf(leave.endTime)],
      ['请假事由', leave.vacateCause],
    ];
  });
  /**
   * For example, a PASSED leave without a remark gives 审批意见 with 无, while a CREATED leave gives
   * undefined and the template leaves out the section.
   */
  protected readonly remark = computed((): Line | undefined => {
    const { state, remark } = this.leave();
    if (state === 'PASSED' || state === 'REFUSED') return ['审批意见', remark || '无'];
    if (state !== 'RETURN') return undefined;
    // RETURN covers two cases: a leave withdrawn by the applicant, for which the view decides what
    // to show, and a granted leave that was cancelled, for which the remark is the reason given.
    return isWithdrawn(this.detail()) ? this.view().withdrawn : ['撤销说明', remark || '无'];
  });
  protected readonly states = STATES;
  protected readonly minuteOf = minuteOf;
}
