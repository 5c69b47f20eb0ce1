/*
 * Lists a school's guards, each with a call button and a link to their papers. The guards are
 * loaded here, but the two totals at the top and the staffing status come from the figures that
 * the opening page passes in. If that status reports a shortfall, a footer leads to the page about
 * the standard.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { WhenNear } from '../../components/lists/when-near.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { PeopleGuard } from './people-guard.component';
import { PrecautionService } from './precaution.service';
import { toValue, type MaybeSignal, type SchoolFigures } from './school-figures';
import { StandardFooter } from './standard-footer.component';

/**
 * The first eight cards are rendered at once; the others wait in `app-when-near` with a height of
 * 124. The whole `guard` object goes to the detail page, which therefore needs no request of its
 * own. The footer passes on `figures()` just as it was received, so a signal stays a signal.
 */
@Component({
  selector: 'app-people-guards-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadStateComponent, PageHeader, PeopleGuard, StandardFooter, WhenNear],
  template: `
    <ion-header heading="学校安保队伍" />
    <ion-content>
      @let team = school().guards;
      <p class="count">
        <span>专职保安：{{ team?.peopletotal ?? '-' }}人</span>
        <span>非专职保安：{{ team?.peoplenostate ?? '-' }}人</span>
      </p>
      @for (guard of guards.data(); track $index) {
        <app-when-near [height]="124" [renderNow]="$index < 8">
          <ng-template>
            <article class="card">
              <app-people-guard [guard]="guard" />
              <button class="row opens" (click)="nav.push('PrecautionPeopleDetailPage', { data: guard })">
                <span class="grow">{{ guard.post }}</span>
                <span class="soft">查看从业资质</span>
              </button>
            </article>
          </ng-template>
        </app-when-near>
      } @empty {
        <app-load-state [of]="guards" />
      }
    </ion-content>
    @if (understaffed()) {
      <ion-footer unmet="人防" (opened)="nav.push('PrecautionPeopleQualificationPage', { figures: figures() })" />
    }
  `,
  styles: `
    .count {
      display: flex;
      gap: 4ch;
      padding: var(--gap) var(--edge) 0;
    }
    .opens {
      border-top: 1px solid var(--line);
    }
    .opens::after {
      margin-inline-start: 0;
    }
  `,
})
export class PeopleGuardsPage {
  private readonly precaution = inject(PrecautionService);
  protected readonly nav = inject(NavService);

  /**
   * With the default empty object the totals show "-" and there is no footer.
   */
  readonly figures = input<MaybeSignal<SchoolFigures>>({});

  /**
   * The individual guards, not to be confused with `school().guards`, which holds the totals of
   * the team.
   */
  protected readonly guards = loaded(
    () => null,
    () => this.precaution.guards(),
  );
  /**
   * Unwraps a signal inside the computed, so this value and `understaffed` follow it when it
   * changes.
   */
  protected readonly school = computed(() => toValue(this.figures()));
  /** Like `isUnderstaffed`, but false if the service sends no `status`. */
  protected readonly understaffed = computed(() => !(this.school().people?.status ?? true));

  constructor() {
    // Only the list can be refused here, because the figures were requested elsewhere.
    closeWhenRefused(this.guards);
    // The qualification page is added under the same condition that shows the footer, so it isn't
    // loaded when nothing can open it.
    preloadPages(() => [
      'PrecautionPeopleDetailPage',
      ...(this.understaffed() ? ['PrecautionPeopleQualificationPage'] : []),
    ]);
  }
}
