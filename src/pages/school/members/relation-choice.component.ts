/*
 * Draws relations as a group of radio buttons and reports the selected one by its member id. The
 * choice is a two-way model: the parent's value decides which button is checked, and a change
 * writes the new id back. The component loads and stores nothing itself.
 */
import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { Named } from '../../../components/rows/named.component';
import type { Relation } from '../../../core/profile.service';
import { MAP } from '../../../core/texts/texts';
import { NamedPipe } from '../../../pipes/named.pipe';

@Component({
  selector: 'app-relation-choice',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [Named, NamedPipe],
  template: `
    @for (relation of relations(); track relation.domainUserId) {
      <label class="row">
        <app-named
          [picture]="relation.domainInfo.icon"
          [name]="(relation.name | named) + ' (' + (labels[relation.userType] ?? '') + ')'"
        >
          {{ relation.domainInfo.name }}
        </app-named>
        <input
          type="radio"
          name="relation"
          [checked]="relation.domainUserId === chosen()"
          (change)="chosen.set(relation.domainUserId)"
        />
      </label>
    }
  `,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class RelationChoice {
  /**
   * Member ids must be unique in the list, since they identify both the rows and the checked
   * button.
   */
  readonly relations = input.required<readonly Relation[]>();
  /** Member id of the chosen relation. */
  readonly chosen = model<string>();
  /**
   * Keyed by `userType`. The template shows empty brackets for a type without a label.
   */
  protected readonly labels = MAP;
}
