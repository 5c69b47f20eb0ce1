import { ChangeDetectionStrategy, Component, input } from '@angular/core';
import { PERSONAL_LABELS, STATUS } from './attendance.service';

const COLOURS: Record<number, string> = {
  [STATUS.late]: 'orange',
  [STATUS.early]: 'orange',
  [STATUS.truant]: 'red',
};

/** Leave has no tag, because its entries already have the title "请假". */
@Component({
  selector: 'app-state-tag',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @if (status() !== leave && labels[status() ?? 0]; as label) {
      <span class="tag {{ colours[status() ?? 0] ?? 'grey' }}">{{ label }}</span>
    }
  `,
})
export class StateTag {
  readonly status = input<number>();
  protected readonly leave = STATUS.leave;
  protected readonly labels = PERSONAL_LABELS;
  protected readonly colours = COLOURS;
}
