/*
 * Shows emergency contact groups as folding cards whose rows dial a number when tapped. The groups
 * come through `loaded`, which takes the user's permission first and then either asks
 * `AlarmService` or settles for an empty list. The template draws a card for each group and shows
 * the load state instead while there are no groups to draw.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Contact } from '../../components/rows/contact.component';
import { PhoneCallService } from '../../core/dialogs/phone-call.service';
import { ProfileService } from '../../core/profile.service';
import { NamedPipe } from '../../pipes/named.pipe';
import { AlarmService } from './alarm.service';

/** Longer groups start folded, so that later groups, such as the police, aren't far down the page. */
const MAX_UNFOLDED = 20;

/** A tap on a contact dials without asking for confirmation. */
@Component({
  selector: 'app-alarm-contacts-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Contact, IonContent, LoadStateComponent, NamedPipe, PageHeader],
  template: `
    <ion-header heading="一键报警" />
    <ion-content>
      @for (group of groups.data(); track group) {
        <details class="card" [open]="(group.children?.length ?? 0) <= maxUnfolded">
          <summary class="row" [class.unfolds]="group.children?.length">
            <h2 class="grow">{{ group.groupName | named }}（{{ group.children?.length ?? 0 }}）</h2>
          </summary>
          @for (person of group.children; track person) {
            <button
              contact
              [name]="person.safetyName"
              [phone]="person.safetyNumber"
              (click)="calls.dial(person.safetyNumber)"
            >
              <span class="number">{{ person.safetyNumber }}</span>
            </button>
          }
        </details>
      } @empty {
        <app-load-state [of]="groups" />
      }
    </ion-content>
  `,
  styles: `
    summary {
      list-style: none;
    }
    /* Large enough to be read at arm's length and tapped while running. */
    [contact] {
      min-height: 80px;
      border-top: 1px solid var(--line);
      font-size: 21px;
      line-height: 1.35;
    }
    .number {
      display: block;
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class AlarmContactsPage {
  private readonly alarm = inject(AlarmService);
  private readonly profile = inject(ProfileService);
  protected readonly calls = inject(PhoneCallService);
  /**
   * Exposed as a member because a template can't read the constants of its module. A group with 20
   * contacts starts open and one with 21 starts folded. A group without `children` counts as 0 and
   * starts open.
   */
  protected readonly maxUnfolded = MAX_UNFOLDED;

  /**
   * The result of the first function reaches the second as `mayRead`. Without the permission no
   * request is sent, and the reply counts as a success without groups.
   */
  protected readonly groups = loaded(
    () => this.profile.checkPermission('econtact.groups:read'),
    async (mayRead) => (mayRead ? this.alarm.contacts() : { ok: true, data: [] }),
  );

  /**
   * Field initializers run before this body, so `groups` already exists here.
   */
  constructor() {
    closeWhenRefused(this.groups);
  }
}
