import { ChangeDetectionStrategy, Component, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../components/page/page-header.component';
import { Named } from '../../components/rows/named.component';
import { Page } from '../../core/navigation/page';
import type { Child } from './months.service';

/** Modal page for choosing one of the user's children. Closes with the child's id. */
@Component({
  selector: 'app-punch-child-relation-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, Named, PageHeader],
  template: `
    <ion-header heading="我的孩子">
      <button class="link" (click)="page.close(chosen())">确定</button>
    </ion-header>
    <ion-content>
      <div class="card">
        @for (child of domainData(); track child.id) {
          <label class="row">
            <app-named [picture]="child.photo" [name]="child.name">
              {{ child.gradeName }} {{ child.className }}
            </app-named>
            <input type="radio" name="child" [checked]="child.id === chosen()" (change)="chosen.set(child.id)" />
          </label>
        }
      </div>
    </ion-content>
  `,
})
export class PunchChildRelationPage {
  /** The id of the current child, not of a `Relation`. */
  readonly relation = input<string>();
  readonly domainData = input<Child[]>([]);

  readonly page = inject<Page<string>>(Page);
  protected readonly chosen = linkedSignal(() => this.relation());
}
