/*
 * Lets the user correct the stored roll of one half-day. The record and the class list are loaded
 * together, and `Roll` derives its marks from them. `RollSheet` changes these marks in place and
 * only signals when to submit. The submit action then hands the loaded record, as the state before
 * the user's edits, and the current marks to `correct`, which merges them with what is stored by
 * then.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { SearchField } from '../../components/lists/search-field.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { action } from '../../core/requests/action';
import { Roll } from './roll';
import {
  HALF_DAYS,
  NO_TIME,
  RollCallService,
  missingIn,
  weekText,
  type HalfDay,
  type Marks,
} from './roll-call.service';
import { RollSheet, submitOptions } from './roll-sheet.component';

@Component({
  selector: 'app-roll-call-edit-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [PageHeader, RollSheet, SearchField],
  template: `
    <ion-header heading="学生晨午检表">
      <div below>
        @if (loadedRoll.data()?.studentCheck; as record) {
          <strong>{{ record.className }}</strong>
          <span class="soft">{{ weekText(record) }}<br />{{ record.date }} {{ halfDay() }}</span>
        } @else {
          <strong>读取中</strong>
        }
      </div>
      <app-search-field below composedOnly placeholder="请输入学生名字搜索" [(text)]="roll.searchText" />
    </ion-header>
    <app-roll-sheet
      [roll]="roll"
      [loadState]="loadedRoll"
      [ready]="!!roll.pupils().length"
      (submitted)="submit.run()"
    />
  `,
  styles: `
    div {
      display: flex;
      align-items: center;
      justify-content: space-between;
      min-height: 56px;
      padding: 8px var(--edge) 4px;
    }
    span {
      text-align: end;
    }
  `,
})
export class RollCallEditPage {
  readonly id = input('');
  readonly timeTypeId = input<HalfDay>(1);

  private readonly rollCalls = inject(RollCallService);

  protected readonly weekText = weekText;
  protected readonly halfDay = computed(() => HALF_DAYS.find(({ id }) => id === this.timeTypeId())?.label);
  /**
   * The requests run one after the other because the class id is only known from the record. If
   * either fails, its reply becomes the result, so a record never appears without its pupils.
   */
  protected readonly loadedRoll = loaded(this.id, async (id) => {
    const record = await this.rollCalls.record(id, NO_TIME);
    if (!record.ok) return record;
    const pupils = await this.rollCalls.pupils(record.data.studentCheck.classId);
    return pupils.ok ? { ok: true, data: { ...record.data, pupils: pupils.data } } : pupils;
  });
  /**
   * Until the data arrives, both sources give empty lists, which also keeps `ready` false.
   */
  protected readonly roll = new Roll(
    computed(() => this.loadedRoll.data()?.pupils ?? []),
    () => missingIn(this.loadedRoll.data() ?? {}, this.timeTypeId()),
  );
  /**
   * Must outlive a single attempt: `correct` adds marks here when a reply is lost, and reads them
   * in the next attempt's merge.
   */
  private readonly lostCorrections: Marks[] = [];

  /**
   * `data()!` holds because the submit button stays disabled until pupils are loaded.
   */
  protected readonly submit = action(
    () => this.rollCalls.correct(this.loadedRoll.data()!, this.timeTypeId(), this.roll.missing(), this.lostCorrections),
    submitOptions(),
  );
}
