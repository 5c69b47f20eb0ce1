/*
 * Lists the members of one group, each with a call button and a foldable description of their
 * duties. The opening page passes the group's id and name; the id selects the members to load, and
 * the name is only the heading. The number of members is the length of the loaded list, not a
 * figure from the opener.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { WhenNear } from '../../components/lists/when-near.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { PeopleCall } from './people-call.component';
import { PrecautionService } from './precaution.service';
import type { Figure } from './school-figures';

/**
 * The count shows "-" until the list has arrived, but 0 for a list that is loaded and empty. Names
 * and numbers can come in either of two fields, and the first that isn't empty wins. A truthy
 * `state` makes a member's details start unfolded.
 */
@Component({
  selector: 'app-people-team-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadStateComponent, PageHeader, PeopleCall, WhenNear],
  template: `
    <ion-header [heading]="groupname()" />
    <ion-content>
      <p class="count">小组人数：{{ members.data()?.length ?? '-' }}人</p>
      @for (member of members.data(); track $index) {
        <app-when-near [height]="124" [renderNow]="$index < 8">
          <ng-template>
            @let name = member.name || member.Aname;
            <article class="card">
              <app-people-call
                [name]="name"
                [phone]="member.phone || member.mobile"
                [avatarText]="avatarTextOf(name)"
              />
              <details [open]="!!member.state">
                <summary class="row unfolds">
                  <span class="grow">{{ member.duty }}</span>
                  <span class="soft">职责</span>
                </summary>
                <div class="block">
                  <p class="name">岗位职责：</p>
                  <p>{{ member.responsibility || '-' }}</p>
                </div>
              </details>
            </article>
          </ng-template>
        </app-when-near>
      } @empty {
        <app-load-state [of]="members" />
      }
    </ion-content>
  `,
  styles: `
    .count {
      padding: var(--gap) var(--edge) 0;
    }
    details {
      border-top: 1px solid var(--line);
    }
    summary::after {
      margin-inline-start: 0 !important;
    }
    .block {
      padding-top: 0;
      border: 0;
      white-space: pre-line;
    }
  `,
})
export class PeopleTeamPage {
  private readonly precaution = inject(PrecautionService);

  /**
   * The opener passes `groupkey` here.
   */
  readonly id = input<Figure>('');
  readonly groupname = input('');

  /**
   * Takes the signal rather than its value, since inputs are not set yet when fields are
   * initialised.
   */
  protected readonly members = loaded(this.id, (id) => this.precaution.members(id));

  constructor() {
    // Without its members the page has nothing but a heading to show.
    closeWhenRefused(this.members);
  }

  /**
   * The avatar shows the last two characters, so spaces have to go first: "甲 乙" becomes "甲乙",
   * where otherwise a space would take one of the two places. An undefined or blank name gives 其他.
   */
  protected avatarTextOf(name = ''): string {
    return name.replace(/\s/g, '') || '其他';
  }
}
