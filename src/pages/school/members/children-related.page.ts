/*
 * Loads the accounts bound to one child and shows their names. The `userId` input is the source of
 * the load, and `accounts` feeds both the rows and the load state shown when there are none.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '../../../components/page/load-state.component';
import { loaded } from '../../../components/page/loaded';
import { PageHeader } from '../../../components/page/page-header.component';
import { NamedPipe } from '../../../pipes/named.pipe';
import { BindingService } from './binding.service';

/** The accounts that a child is bound to. */
@Component({
  selector: 'app-children-related-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadStateComponent, NamedPipe, PageHeader],
  template: `
    <ion-header heading="其他关联账号" />
    <ion-content>
      <div class="card">
        @for (account of accounts.data(); track $index) {
          <div class="row">
            <span>{{ account.profile?.nickName | named }}</span>
            <span class="value soft">{{ account.profile?.name }}</span>
          </div>
        } @empty {
          <app-load-state [of]="accounts" />
        }
      </div>
    </ion-content>
  `,
})
export class ChildrenRelatedPage {
  /**
   * The child's member id, as in `ChildStudent.userId`, and not the `id` of the child's entry.
   */
  readonly userId = input.required<string>();

  private readonly bindings = inject(BindingService);
  /**
   * The signal is passed without being called, because a required input can't be read yet while
   * fields are initialized.
   */
  protected readonly accounts = loaded(this.userId, (id) => this.bindings.accountsOf(id));
}
