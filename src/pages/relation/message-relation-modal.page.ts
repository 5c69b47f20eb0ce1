import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmarkCircle } from 'ionicons/icons';
import { SearchField } from '../../components/lists/search-field.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Named } from '../../components/rows/named.component';
import { AccountService } from '../../core/account/account.service';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';
import { ProfileService, type Relation } from '../../core/profile.service';
import { MAP } from '../../core/texts/texts';

addIcons({ checkmarkCircle });

/** Lets the user select one of their relations. */
@Component({
  selector: 'app-message-relation-modal-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, IonIcon, LoadStateComponent, Named, PageHeader, SearchField],
  template: `
    <ion-header heading="选择学校" [back]="canLeave()">
      <app-search-field below [(text)]="searchKey" />
    </ion-header>
    <ion-content>
      <div class="card">
        @for (relation of dataArray(); track relation.id) {
          @let isSelected = relation.domainUserId === current()?.domainUserId;
          <button class="row" [attr.aria-pressed]="isSelected" (click)="submit(relation)">
            <app-named icon="school" [picture]="relation.domainInfo.icon" [name]="relation.domainInfo.name">
              {{ relation.name }} {{ labels[relation.userType] }}
            </app-named>
            @if (isSelected) {
              <ion-icon name="checkmark-circle" aria-hidden="true" />
            }
          </button>
        } @empty {
          <app-load-state [of]="relations" />
        }
      </div>
    </ion-content>
  `,
  styles: `
    .row {
      min-height: 68px;
    }
    .row[aria-pressed='true'] {
      background: var(--blue-soft);
    }
    ion-icon {
      flex: none;
      color: var(--blue);
      font-size: 24px;
    }
  `,
})
export class MessageRelationModalPage {
  /** Hides the back button, unless there is nothing to select. The phone's back key still works. */
  readonly refuseBack = input(false);

  readonly page = inject<Page<Relation>>(Page);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);
  private readonly account = inject(AccountService);

  protected readonly labels = MAP;
  protected readonly current = this.profile.currentRet;
  protected readonly searchKey = signal('');
  protected readonly relations = loaded(
    () => undefined,
    () => this.account.loadRelations(),
  );
  protected readonly dataArray = computed(() => {
    const text = this.searchKey().toLowerCase();
    return (this.relations.data() ?? []).filter(({ domainInfo }) => domainInfo.name.toLowerCase().includes(text));
  });
  protected readonly canLeave = computed(
    () => !this.refuseBack() || (!this.relations.loading() && !this.relations.data()?.length),
  );

  protected async submit(relation: Relation): Promise<void> {
    this.profile.setCurrentRet(relation);
    this.util.eventsPublish('todo:change', true);
    await this.page.close(relation);
  }
}
