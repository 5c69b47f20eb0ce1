/*
 * Lists the devices of a branch that `onlyWith` keeps for one condition, in tables with that
 * condition as the only count column. The page loads nothing itself: the caller passes the devices
 * and their load state. While the filtered list is empty, that load state is shown below it.
 */
import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { LoadStateComponent } from '../../components/page/load-state.component';
import type { LoadState } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Places } from './places.component';
import { toValue, type MaybeSignal } from './school-figures';
import { onlyWith, type Device } from './things';
import { branchOf, conditionOf } from './things-branches';

/** The places with faulty or expired items (`condition`). */
@Component({
  selector: 'app-places-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadStateComponent, PageHeader, Places],
  template: `
    <ion-header [heading]="branch().lists[condition().key] ?? ''" />
    <ion-content>
      <app-places opens [branch]="branch()" [columns]="[condition()]" [devices]="devices()" />
      @if (!devices().length) {
        <app-load-state [of]="state()" />
      }
    </ion-content>
  `,
})
export class PlacesPage {
  readonly branch = input.required({ transform: branchOf });
  /**
   * Takes a key such as `faulty` from the page's preset. The resulting column also selects the
   * heading.
   */
  readonly condition = input.required({ transform: conditionOf });
  /** The devices, not yet filtered by `condition`. */
  readonly list = input<MaybeSignal<readonly Device[]>>([]);
  /** The load state of `list`. */
  readonly state = input<LoadState>();

  /**
   * `toValue` must be called inside `computed`: if `list` is a signal, the filter then runs again
   * when its data arrives.
   */
  protected readonly devices = computed(() => onlyWith(this.condition().key, toValue(this.list())));
}
