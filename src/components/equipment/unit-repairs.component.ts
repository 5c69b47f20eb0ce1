/*
 * Lists the repairs of one unit, with a description, a time and a state in each row. The `unit`
 * input is the source of `repairs`, and its id goes to the equipment service. As long as
 * `repairs.data()` has no rows, the template hands the whole `repairs` object to `app-load-state`
 * instead.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { EquipmentService } from '../../core/school/equipment.service';
import { StatePipe } from '../../pipes/state.pipe';
import { LoadStateComponent } from '../page/load-state.component';
import { loaded } from '../page/loaded';

@Component({
  selector: 'app-unit-repairs',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [DatePipe, LoadStateComponent, StatePipe],
  template: `
    @for (repair of repairs.data(); track $index) {
      <div class="row">
        <span class="grow">
          {{ repair.description }}
          <time class="soft small">{{ repair.createTime | date: 'yyyy-MM-dd HH:mm' }}</time>
        </span>
        <span class="tag">{{ repair.state | state }}</span>
      </div>
    } @empty {
      <app-load-state [of]="repairs" empty="暂无维修记录" />
    }
  `,
  styles: `
    :host,
    time {
      display: block;
    }
  `,
})
export class UnitRepairs {
  /** A new object reloads the repairs, even if the id is the same. */
  readonly unit = input.required<{ id: string }>();
  private readonly equipment = inject(EquipmentService);

  /**
   * The source returns the whole object and not its id, because two equal ids would not count as a
   * change.
   */
  protected readonly repairs = loaded(
    () => this.unit(),
    ({ id }) => this.equipment.repairs(id),
  );
}
