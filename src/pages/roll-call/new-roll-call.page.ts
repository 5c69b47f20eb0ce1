import {
  ChangeDetectionStrategy,
  Component,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  signal,
} from '@angular/core';
import { Choices } from '../../components/fields/choices.component';
import { SearchField } from '../../components/lists/search-field.component';
import { loaded, combineLoads } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';
import { action } from '../../core/requests/action';
import { Clock } from '../../core/texts/clock';
import { NAMELESS, sameId } from '../../core/texts/texts';
import { Roll } from './roll';
import { ALREADY_CALLED, HALF_DAYS, RollCallService, isCalled, type HalfDay } from './roll-call.service';
import { RollSheet, submitOptions } from './roll-sheet.component';
import { SchoolDayBar, chosenDay } from './school-day.component';

type Moment = readonly [midnight: number, half: HalfDay];

@Component({
  selector: 'app-new-roll-call-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Choices, PageHeader, RollSheet, SchoolDayBar, SearchField],
  template: `
    <ion-header heading="学生晨午检表">
      <div below>
        <button class="row unfolds" [disabled]="!classChoices().length" (click)="chooseClass()">
          <span class="cut">{{ className() }}</span>
        </button>
        <app-choices aria-label="时段" [choices]="halfDays" [chosen]="half()" (chosenChange)="pickedHalf.set($event)" />
      </div>
      <app-school-day below [day]="day" />
      <app-search-field below composedOnly placeholder="请输入学生名字搜索" [(text)]="roll.searchText" />
    </ion-header>
    <app-roll-sheet
      [roll]="roll"
      [loadState]="loadState"
      [problem]="problem()"
      [ready]="ready()"
      (submitted)="submit.run()"
    />
  `,
  styles: `
    div {
      display: flex;
      align-items: center;
      gap: var(--gap);
      padding: 8px var(--edge) 0;
    }
    .row {
      flex: 1;
      min-width: 0;
      min-height: var(--touch);
      padding: 0;
    }
    app-choices {
      flex: none;
      width: 136px;
    }
    /* Leaves space for search results while a keyboard is open. */
    @media (max-height: 480px) and (max-width: 480px) {
      app-school-day {
        display: none;
      }
    }
  `,
})
export class NewRollCallPage {
  /** The result is the id of the class whose roll was called. */
  readonly page = inject<Page<string | undefined>>(Page);
  /** The id of the preselected class. */
  readonly classId = input('');

  private readonly clock = inject(Clock);
  private readonly rollCalls = inject(RollCallService);
  private readonly util = inject(UtilService);

  protected readonly halfDays = HALF_DAYS.map(({ id, label }) => [id, label] as const);
  private readonly pickedClassId = signal<string | undefined>(undefined);
  protected readonly pickedHalf = signal<HalfDay | undefined>(undefined);
  /** The current day and half-day. After the user's first input, they stay the same. */
  private readonly defaultMoment = linkedSignal<Moment, Moment>({
    source: () => [this.clock.today(), this.clock.halfDay()],
    computation: (now, before) => (before && this.isBegun() ? before.value : now),
  });
  private readonly chosenClassId = computed(() => this.pickedClassId() ?? this.classId());
  protected readonly day = chosenDay(() => this.defaultMoment()[0]);
  protected readonly half = computed(() => this.pickedHalf() ?? this.defaultMoment()[1]);

  private readonly classes = loaded(
    () => undefined,
    () => this.rollCalls.classes(),
  );
  private readonly chosenClass = computed(() =>
    this.classes.data()?.find(({ id }) => sameId(id, this.chosenClassId())),
  );
  protected readonly classChoices = computed(
    () => this.classes.data()?.map(({ id, name }) => ({ text: name || NAMELESS, value: id })) ?? [],
  );
  protected readonly className = computed(
    () => this.classChoices().find(({ value }) => sameId(value, this.chosenClassId()))?.text ?? '请选择',
  );
  private readonly pupils = loaded(this.chosenClassId, async (id) =>
    id ? this.rollCalls.pupils(id) : { ok: true, data: [] },
  );
  /** Reloads with each change of the half-day, because another teacher may have called the roll. */
  private readonly record = loaded(
    () => ({ classId: this.chosenClassId(), date: this.day.date(), half: this.half() }),
    async ({ classId, date }) => (classId ? this.rollCalls.recordOfDay(classId, date) : { ok: true, data: {} }),
  );
  protected readonly loadState = combineLoads(this.classes, this.pupils, this.record, this.day.schoolDay);

  protected readonly roll = new Roll(computed(() => this.pupils.data() ?? []));
  protected readonly problem = computed(() => {
    if (isCalled(this.record.data() ?? {}, this.half())) return ALREADY_CALLED;
    return this.day.problem();
  });
  protected readonly ready = computed(
    () =>
      !!(this.chosenClass() && this.roll.pupils().length && this.record.data() && this.day.schoolDay.data()) &&
      !this.problem(),
  );

  private readonly isBegun = computed(
    () => this.roll.isTouched() || !!(this.pickedClassId() || this.pickedHalf() || this.day.picked()),
  );

  protected readonly submit = action(
    () => {
      const { id, name, grade } = this.chosenClass()!;
      const classFields = { classId: id, className: name, gradeId: grade?.id, gradeName: grade?.name };
      const record = { ...classFields, date: this.day.date(), ...this.day.schoolDay.data() };
      // Another attempt must be for the same half-day, even after noon.
      this.pickedHalf.set(this.half());
      return this.rollCalls.call(record, this.half(), this.roll.missing());
    },
    {
      ...submitOptions(),
      afterSuccess: (called) => this.page.setResult(called?.classId),
      failed: ({ refused, message }) => {
        this.util.presentToast(message);
        // Another teacher may have called the roll.
        if (refused) void this.record.reload();
      },
    },
  );

  constructor() {
    effect(() => this.util.presentToast(this.problem()));
  }

  protected async chooseClass(): Promise<void> {
    const id = await this.util.choose('', this.classChoices());
    if (id) this.pickedClassId.set(id);
  }
}
