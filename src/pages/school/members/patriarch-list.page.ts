/*
 * Loads the guardians of one student and closes with the one that is tapped. The student comes
 * from the `userId` input, and `guardians` supplies both the rows and the load state for an empty
 * list.
 */
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '../../../components/page/load-state.component';
import { loaded } from '../../../components/page/loaded';
import { PageHeader } from '../../../components/page/page-header.component';
import { Page } from '../../../core/navigation/page';
import { NamedPipe } from '../../../pipes/named.pipe';
import { BindingService, type Guardian } from './binding.service';

/** Asks which parent of a student the user is. No page opens this one yet. */
@Component({
  selector: 'app-patriarch-list-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadStateComponent, NamedPipe, PageHeader],
  template: `
    <ion-header heading="家长选择" />
    <ion-content>
      <div class="card">
        @for (guardian of guardians.data(); track guardian.userId) {
          <button class="row opens" (click)="page.close(guardian)">{{ guardian.name | named }}</button>
        } @empty {
          <app-load-state [of]="guardians" [empty]="'还没有绑定家长\\n请联系老师进行绑定'" />
        }
      </div>
    </ion-content>
  `,
})
export class PatriarchListPage {
  readonly userId = input.required<string>();

  /**
   * The result is the whole guardian with its name, domain and user id, so the opener needs no
   * second request.
   */
  readonly page = inject<Page<Guardian>>(Page);
  private readonly bindings = inject(BindingService);
  /**
   * The callback gets the id from `loaded`, so the required input is never read during
   * construction.
   */
  protected readonly guardians = loaded(this.userId, (id) => this.bindings.guardians(id));
}
