/*
 * Loads the user's relations in one school and closes with the one selected. The loaded list feeds
 * `RelationChoice`, which writes a member id to `chosen`, and `submit` turns that id back into a
 * relation. While there are no relations, the load state takes the place of the choice.
 */
import { ChangeDetectionStrategy, Component, inject, input, signal } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '../../../components/page/load-state.component';
import { loaded } from '../../../components/page/loaded';
import { PageHeader } from '../../../components/page/page-header.component';
import { Page } from '../../../core/navigation/page';
import type { Relation } from '../../../core/profile.service';
import { BindingService } from './binding.service';
import { RelationChoice } from './relation-choice.component';

/** Lets the user choose a relation in a school. No page opens this one yet. */
@Component({
  selector: 'app-relation-select-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadStateComponent, PageHeader, RelationChoice],
  template: `
    <ion-header heading="身份选择">
      <button class="link" (click)="submit()">确定</button>
    </ion-header>
    <ion-content>
      @if (relations.data()?.length) {
        <app-relation-choice class="card" [relations]="relations.data() ?? []" [(chosen)]="chosen" />
      } @else {
        <app-load-state [of]="relations" />
      }
    </ion-content>
  `,
})
export class RelationSelectPage {
  readonly item = input.required<{ domain: string }>();

  readonly page = inject<Page<Relation>>(Page);
  private readonly bindings = inject(BindingService);
  /**
   * Starts undefined, so no button is checked until the user picks one.
   */
  protected readonly chosen = signal<string | undefined>(undefined);
  protected readonly relations = loaded(
    () => this.item().domain,
    (domain) => this.bindings.relationsIn(domain),
  );

  protected submit(): void {
    // Returns the whole relation, unlike `RelationModalPage`, which returns just the id. If
    // nothing is chosen or the list hasn't loaded, `find` matches nothing and the page closes with
    // undefined, so the opener must handle that.
    void this.page.close(this.relations.data()?.find(({ domainUserId }) => domainUserId === this.chosen()));
  }
}
