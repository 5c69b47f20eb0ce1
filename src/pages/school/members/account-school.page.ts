/*
 * Lists the user's school memberships and opens the detail page for the one tapped. `userList`
 * feeds the rows, and the same object drives the load state that takes their place when there are
 * none.
 */
import { ChangeDetectionStrategy, Component, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '../../../components/page/load-state.component';
import { loaded } from '../../../components/page/loaded';
import { PageHeader } from '../../../components/page/page-header.component';
import { Named } from '../../../components/rows/named.component';
import { NavService } from '../../../core/navigation/nav.service';
import { BindingService, getPositions, type DomainPerson } from './binding.service';

@Component({
  selector: 'app-account-school-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadStateComponent, Named, PageHeader],
  template: `
    <ion-header heading="我的校园账号" />
    <ion-content>
      <div class="card">
        @for (person of userList.data(); track person.id) {
          <button class="row opens" (click)="pushDetail(person)">
            <app-named [name]="person.name">
              {{ person.relation?.domainInfo?.name }}<br />{{ positions(person) }}
            </app-named>
          </button>
        } @empty {
          <app-load-state [of]="userList" />
        }
      </div>
    </ion-content>
  `,
})
export class AccountSchoolPage {
  private readonly nav = inject(NavService);
  private readonly bindings = inject(BindingService);

  protected readonly positions = getPositions;
  /**
   * The source reads no signal, so no change of state starts a new load. `pushDetail` has to ask
   * for one.
   */
  protected readonly userList = loaded(
    () => undefined,
    () => this.bindings.persons(),
  );

  protected async pushDetail(item: DomainPerson): Promise<void> {
    // The list is reloaded whatever `open` returns, because `AccountSchoolDetailPage` closes
    // without a result and so can't tell whether the membership was removed.
    await this.nav.open('AccountSchoolDetailPage', { item });
    await this.userList.reload();
  }
}
