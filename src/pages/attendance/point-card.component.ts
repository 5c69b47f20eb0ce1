import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { NamedPipe } from '../../pipes/named.pipe';
import { columnsOf, rateOf } from './rates';
import { RuleRatesService, type PunchPoint, type RuleDay } from './rule-rates.service';

/** The attendance rate at one `PunchPoint`, with a table of classes or departments. */
@Component({
  selector: 'app-point-card',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LoadStateComponent, NamedPipe],
  templateUrl: './point-card.component.html',
  styleUrl: './point-card.component.css',
  host: { class: 'card padded' },
})
export class PointCard {
  readonly point = input.required<PunchPoint>();
  readonly ruleDay = input.required<RuleDay>();

  private readonly rates = inject(RuleRatesService);
  protected readonly rate = computed(() => rateOf(this.point(), this.point().sort));
  protected readonly columns = computed(() => columnsOf(this.point(), this.point().sort));
  protected readonly groupWord = computed(() => (this.ruleDay().rule.userType === 'STAFF' ? '部门' : '班级'));
  /** A table of all classes in the school would be too long. */
  protected readonly hasTable = computed(
    () => this.ruleDay().rule.userType === 'STAFF' || this.ruleDay().gradeId !== undefined,
  );

  protected readonly isOpen = signal(false);
  protected readonly groups = loaded(this.isOpen, async (isOpen) =>
    isOpen ? this.rates.groups(this.ruleDay(), this.point().planItemId) : { ok: true, data: [] },
  );
  protected readonly rows = computed(() =>
    (this.groups.data() ?? []).map((group) => ({
      name: group.className || group.organizationName,
      columns: columnsOf(group, this.point().sort),
    })),
  );

  protected formatNumber(number: number): string {
    return Math.trunc(number).toLocaleString();
  }
}
