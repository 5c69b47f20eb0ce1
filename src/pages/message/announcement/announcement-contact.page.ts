/*
 * Lists the recipient groups with a checkbox for each group and each member. Both kinds of
 * checkbox use the same two methods, a member being passed as a list of one. `chosen` is the
 * single source for the checkmarks, so a change to a member also updates its group's box. It
 * starts from storage and is written back by `toggle`, where the announcement form picks it up.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { SearchField } from '../../../components/lists/search-field.component';
import { PageHeader } from '../../../components/page/page-header.component';
import { RECIPIENTS, readRecipients, storeRecipients, type Recipient } from './announcements';

/** Page for choosing the recipients of an announcement. Each change is stored immediately. */
@Component({
  selector: 'app-announcement-contact-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeader, SearchField],
  template: `
    <ion-header heading="通讯录"><app-search-field below /></ion-header>
    <ion-content>
      @for (group of groups; track group.id) {
        <label class="row head">
          <span class="grow">{{ group.groupname }} ( {{ group.ulist.length }} )</span>
          <input type="checkbox" [checked]="areChosen(group.ulist)" (change)="toggle($event, group.ulist)" />
        </label>
        @for (member of group.ulist; track member.id) {
          <label class="row">
            <span class="grow">
              {{ member.name }}<br /><small class="soft">{{ member.orgname }}-{{ member.duty }}</small>
            </span>
            <input type="checkbox" [checked]="areChosen([member])" (change)="toggle($event, [member])" />
          </label>
        }
      }
    </ion-content>
  `,
  styles: `
    .row {
      background: var(--surface);
    }
    .head {
      position: sticky;
      top: 0;
      z-index: 1;
      background: var(--ground);
      font-weight: 600;
    }
  `,
})
export class AnnouncementContactPage {
  protected readonly groups = RECIPIENTS;
  private readonly chosen = signal(readRecipients());

  protected areChosen(members: Recipient[]): boolean {
    // Compares objects, not ids. This works because `readRecipients` returns the very objects in
    // `RECIPIENTS`. A group is checked only if all its members are.
    return members.every((member) => this.chosen().includes(member));
  }

  protected toggle({ target }: Event, members: Recipient[]): void {
    const others = this.chosen().filter((one) => !members.includes(one));
    // Leaves out members that are already chosen, so checking a group adds nobody twice. With
    // members 2 and 1 chosen, checking the group of 1 to 4 gives 2, 1, 3, 4: earlier choices stay
    // in front, and the form names the first.
    const added = members.filter((one) => !this.chosen().includes(one));
    this.chosen.set((target as HTMLInputElement).checked ? [...this.chosen(), ...added] : others);
    storeRecipients(this.chosen());
  }
}
