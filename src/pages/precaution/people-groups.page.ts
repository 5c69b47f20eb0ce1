/*
 * Lists the staff groups of a school with the security team's card between two sets of them. One
 * request supplies both sets and the team's totals. The totals are merged with the figures handed
 * over by the opening page, and the result decides whether the team's card warns of understaffing.
 * Tapping a group opens its members, while tapping the team's card passes the merged figures on.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { people, shieldHalf, warning } from 'ionicons/icons';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { NamedPipe } from '../../pipes/named.pipe';
import { PrecautionService } from './precaution.service';
import { isUnderstaffed, toValue, type MaybeSignal, type SchoolFigures } from './school-figures';

// The template asks for `shield-half`, the dashed form under which `addIcons` also registers
// `shieldHalf`.
addIcons({ people, shieldHalf, warning });

/**
 * The `rows` template is rendered twice, with `list` above the team's card and `otherList` below
 * it. Inside it, `groups` is the list passed as `$implicit` and hides the field of the same name.
 * Before the reply the lists are undefined and give no rows, while the team's card is already
 * there with "-" for its numbers. The unary plus turns numeric text into a number, so "2" shows a
 * tag, and a missing count is taken as 0.
 */
@Component({
  selector: 'app-people-groups-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonIcon, LoadStateComponent, NamedPipe, NgTemplateOutlet, PageHeader],
  template: `
    <ion-header heading="人防建设情况" />
    <ion-content>
      <ng-template #rows let-groups>
        @for (group of groups; track $index) {
          <button
            class="card row opens"
            (click)="nav.push('PrecautionPeopleTeamPage', { id: group.groupkey, groupname: group.teamname })"
          >
            <ion-icon name="people" aria-hidden="true" />
            <span class="grow">
              <strong>{{ group.teamname | named }}</strong>
              <span class="soft">{{ group.count ?? '-' }}人</span>
            </span>
          </button>
        }
      </ng-template>
      <ng-container *ngTemplateOutlet="rows; context: { $implicit: groups.data()?.list }" />

      @let team = school().guards;
      <button class="card row opens" (click)="nav.push('PrecautionPeopleSecurityPage', { figures: school })">
        <ion-icon
          [class.understaffed]="understaffed()"
          [name]="understaffed() ? 'warning' : 'shield-half'"
          aria-hidden="true"
        />
        <span class="grow">
          <strong>{{ team?.groupname || '学校保安队伍' }}</strong>
          <span class="soft"
            >专职保安{{ team?.peopletotal ?? '-' }}人 非专职保安{{ team?.peoplenostate ?? '-' }}人</span
          >
          <span class="marks">
            @if (understaffed()) {
              <span class="tag red">人员匹配未达标</span>
            }
            @if (+(team?.belowAge ?? 0) > 0) {
              <span class="tag orange">{{ team?.belowAge }}人超龄</span>
            }
            @if (+(team?.gwNum ?? 0) > 0) {
              <span class="tag red">{{ team?.gwNum }}人高危</span>
            }
          </span>
        </span>
      </button>

      <ng-container *ngTemplateOutlet="rows; context: { $implicit: groups.data()?.otherList }" />
      @if (!groups.data()) {
        <app-load-state [of]="groups" />
      }
    </ion-content>
  `,
  styles: `
    .card {
      width: calc(100% - 2 * var(--edge));
      border: 0;
      border-radius: var(--round);
    }
    ion-icon {
      flex: none;
      padding: 10px;
      border-radius: 50%;
      background: var(--blue-soft);
      color: var(--blue);
      font-size: 26px;
    }
    .understaffed {
      background: var(--red-soft);
      color: var(--red);
    }
    strong,
    .soft {
      display: block;
    }
    .marks {
      display: flex;
      flex-wrap: wrap;
      gap: 4px;
    }
  `,
})
export class PeopleGroupsPage {
  private readonly precaution = inject(PrecautionService);
  protected readonly nav = inject(NavService);

  /**
   * May be a plain object or a signal of one. The signal form lets figures that are still loading
   * in the opening page arrive here later.
   */
  readonly figures = input<MaybeSignal<SchoolFigures>>({});

  /**
   * The request depends on no input, so the source is a constant `null`.
   */
  protected readonly groups = loaded(
    () => null,
    () => this.precaution.groups(),
  );
  /**
   * `guards` comes after the spread and so replaces what the opener passed, even with undefined
   * until the groups are loaded. The template hands this signal itself to the security page, which
   * then follows later changes.
   */
  protected readonly school = computed<SchoolFigures>(() => ({
    ...toValue(this.figures()),
    guards: this.groups.data()?.patrol,
  }));
  /**
   * Read three times in the template, for the icon, its colour and the tag, so the three can't
   * disagree.
   */
  protected readonly understaffed = computed(() => isUnderstaffed(this.school()));

  constructor() {
    // The groups are the only request of this page, so their refusal closes it.
    closeWhenRefused(this.groups);
    // These are the two pages that the template can open; a new target should be added here too.
    preloadPages(() => ['PrecautionPeopleSecurityPage', 'PrecautionPeopleTeamPage']);
  }
}
