/*
 * Lists the systems of a branch as cards and opens the status page of the one that is tapped. The
 * systems are either fixed in the branch or requested, which `ThingsService.systems` decides. Each
 * card obtains its own counts and returns them through `opened`; `open` then decides whether the
 * next page can reuse them. As long as there are no systems to show, the load state takes the
 * place of the cards.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { closeWhenRefused, loaded, type Loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { toValue, type MaybeSignal, type SchoolFigures } from './school-figures';
import { SystemCard } from './system-card.component';
import type { Counts } from './things';
import { branchOf, pageName, type System } from './things-branches';
import { ThingsService } from './things.service';

@Component({
  selector: 'app-systems-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadStateComponent, PageHeader, SystemCard],
  template: `
    <ion-header [heading]="branch().title" />
    <ion-content>
      @for (system of systems.data(); track system.id) {
        <app-system-card
          [branch]="branch()"
          [system]="system"
          [belowStandard]="belowStandard() && system.id === 'SECURITY'"
          (opened)="open(system, $event)"
        />
      } @empty {
        <app-load-state [of]="systems" />
      }
    </ion-content>
  `,
})
export class SystemsPage {
  readonly branch = input.required({ transform: branchOf });
  /**
   * Can be a plain value or a signal. `this.figures()` only unwraps the input, so code that needs
   * the figures themselves must also call `toValue`.
   */
  readonly figures = input<MaybeSignal<SchoolFigures>>({});

  private readonly nav = inject(NavService);
  private readonly things = inject(ThingsService);

  /**
   * For equipment, this resolves to the two fixed systems without a request. For technical
   * systems, it requests the list.
   */
  protected readonly systems = loaded(this.branch, (branch) => this.things.systems(branch));
  /**
   * Applies to the school's equipment as a whole. The template combines it with the id `SECURITY`,
   * so no other card gets the tag.
   */
  protected readonly belowStandard = computed(() => toValue(this.figures()).equipment?.met === false);

  constructor() {
    closeWhenRefused(this.systems);
    preloadPages(() => [pageName(this.branch(), 'Status')]);
  }

  /**
   * `counts` comes from the list, `shown` from the card. `FIRE` has no counts in the list, so its
   * card's load is passed on and the status page need not repeat the request, even if it is still
   * running.
   */
  protected open({ id, name, counts }: System, shown: Loaded<Counts | undefined>): void {
    // If the list of systems contains counts, they are incomplete, so the next page loads all counts itself.
    const loadedCounts = counts ? undefined : shown;
    // The branch is not among the parameters; it only shows in the page name, such as
    // `PrecautionEquipmentStatusPage`. `figures` is passed on without `toValue`, so a signal
    // remains a signal.
    void this.nav.push(pageName(this.branch(), 'Status'), { id, name, loadedCounts, figures: this.figures() });
  }
}
