/*
 * Shows the roll-calls of one class at a time, with a tab for each class. One paged list drives
 * both loading steps: while no class is chosen it fetches the classes, and choosing one changes
 * its key so that it fetches that class's records. The chosen tab is therefore the state that
 * everything else follows, including the button for a new roll-call. Changes announced under
 * `ROLL_CALL` reload the list.
 */
import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { IonFooter } from '@ionic/angular/ion-footer';
import { ListContent } from '../../components/lists/list-content.component';
import { pagedList } from '../../components/lists/paged-list';
import { PageHeader } from '../../components/page/page-header.component';
import { Tabs, type Tab } from '../../components/page/tabs.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import type { Reply } from '../../core/requests/api.service';
import { whenChanged } from '../../core/requests/record-changes';
import { NAMELESS, sameId } from '../../core/texts/texts';
import { RowOf } from '../../directives/row-of.directive';
import {
  HALF_DAYS,
  ROLL_CALL,
  RollCallService,
  countsOf,
  isCalled,
  weekText,
  type RollCall,
} from './roll-call.service';

/**
 * The `id` is the class id. It serves as the key of the list and is passed to the page for a new
 * roll-call.
 */
interface ClassTab extends Tab {
  id: string;
}

@Component({
  selector: 'app-roll-call-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonFooter, ListContent, PageHeader, RowOf, Tabs],
  template: `
    <ion-header heading="学生晨午检表">
      @if (chosen(); as tab) {
        <app-tabs below [tabs]="tabs()" [chosen]="tab" (chosenChange)="chosen.set($event)" />
      }
    </ion-header>
    <ion-content list empty="没有数据">
      <ng-template [rowOf]="list" let-record>
        <div class="card">
          <button class="row opens" (click)="open(record)">
            <span class="grow">
              <strong>{{ record.date }}</strong>
              <span class="soft">&nbsp;{{ weekText(record) }}</span>
              @for (half of halfDays; track half.id) {
                @if (isCalled(record, half.id)) {
                  @let counts = countsOf(record, half.id);
                  <span class="line">
                    {{ half.label }}：到校人数{{ counts.present }}人，<span [class.blue]="counts.sick"
                      >病假{{ counts.sick }}人</span
                    >，<span [class.orange]="counts.personal">事假{{ counts.personal }}人</span>，<span
                      [class.red]="counts.truant"
                      >旷课{{ counts.truant }}人</span
                    >
                  </span>
                }
              }
            </span>
          </button>
        </div>
      </ng-template>
    </ion-content>
    @if (chosen()) {
      <ion-footer class="actions"><button class="main" (click)="add()">新增</button></ion-footer>
    }
  `,
  styles: `
    .line {
      display: block;
      margin-top: 4px;
      font-size: var(--small);
    }
    .line span {
      white-space: nowrap;
    }
    .blue {
      color: var(--blue);
    }
    .orange {
      color: var(--orange);
    }
    .red {
      color: var(--red);
    }
  `,
})
export class RollCallListPage {
  private readonly nav = inject(NavService);
  private readonly rollCalls = inject(RollCallService);

  protected readonly halfDays = HALF_DAYS;
  protected readonly weekText = weekText;
  protected readonly isCalled = isCalled;
  protected readonly countsOf = countsOf;

  protected readonly tabs = signal<readonly ClassTab[]>([]);
  /**
   * Undefined until the classes are loaded, and also if there are none. The template then hides
   * the tabs and the footer.
   */
  protected readonly chosen = signal<ClassTab | undefined>(undefined);
  /**
   * The first function gives the key, the second loads a page for it. Without an id there are no
   * records to ask for, so the classes are loaded instead.
   */
  protected readonly list = pagedList(
    () => this.chosen()?.id,
    (id, page) => (id ? this.rollCalls.records(id, page) : this.loadClasses()),
    1,
  );

  constructor() {
    preloadPages(() => ['StudentCheckAddPage', 'StudentCheckDetailPage']);
    // The pages that submit a roll name the same symbol in `submitOptions`, so numbers shown here
    // don't stay outdated after a correction.
    whenChanged(
      () => ROLL_CALL,
      () => void this.list.reload(),
    );
  }

  /** Loads the classes and selects the first. The list then loads the records of this class. */
  private async loadClasses(): Promise<Reply<null>> {
    const classes = await this.rollCalls.classes();
    // A failed reply goes to the list as its own result. `chosen` stays undefined, so a reload
    // tries the classes again.
    if (!classes.ok) return classes;
    this.tabs.set(classes.data.map(({ id, name }) => ({ id, label: name || NAMELESS })));
    // The tabs must be set first, since the choice is read from them. An empty class list gives
    // undefined.
    this.chosen.set(this.tabs()[0]);
    return { ok: true, data: null };
  }

  protected async add(): Promise<void> {
    const called = await this.nav.open('StudentCheckAddPage', { classId: this.chosen()?.id });
    // The opened page may return the id of a class. If no tab matches, the current choice stays.
    const tab = this.tabs().find(({ id }) => sameId(id, called));
    if (tab) this.chosen.set(tab);
  }

  protected open({ id }: RollCall): void {
    void this.nav.push('StudentCheckDetailPage', { id });
  }
}
