/*
 * Offers the given relations for a switch of identity and closes with the selected member id. The
 * choice starts at the current relation and changes only inside the page until the user confirms.
 */
import { ChangeDetectionStrategy, Component, inject, input, linkedSignal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { PageHeader } from '../../../components/page/page-header.component';
import { Page } from '../../../core/navigation/page';
import type { Relation } from '../../../core/profile.service';
import { RelationChoice } from './relation-choice.component';

/** Lets the user choose another relation in the same school. Returns its member id. */
@Component({
  selector: 'app-relation-modal-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, PageHeader, RelationChoice],
  template: `
    <ion-header heading="身份切换">
      <button class="link" (click)="page.close(chosen())">确定</button>
    </ion-header>
    <ion-content>
      <app-relation-choice class="card" [relations]="domainData()" [(chosen)]="chosen" />
    </ion-content>
  `,
})
export class RelationModalPage {
  /** Member id of the current relation. */
  readonly relation = input<string>();
  readonly domainData = input<Relation[]>([]);

  /**
   * Closes with a member id and not a relation, so the opener has to find the relation in its own
   * list, as `SchoolPage.openRelations` does.
   */
  readonly page = inject<Page<string>>(Page);
  /**
   * A linked signal can be written by the radio buttons, yet starts again from `relation` whenever
   * that input changes.
   */
  protected readonly chosen = linkedSignal(() => this.relation());
}
