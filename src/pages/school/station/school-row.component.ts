/*
 * Draws one school as two buttons: the wide one emits `chosen`, and the star emits `followTapped`.
 * The row changes no data itself; its parent handles both events and passes the follow state back
 * in through `followed`. Only the check mark is worked out here, from the profile's current
 * relation.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmarkCircle, star, starOutline } from 'ionicons/icons';
import { Named } from '../../../components/rows/named.component';
import { ProfileService } from '../../../core/profile.service';
import type { StationSchool } from './station.service';

// Registers the icons so that the template can use them by name: `starOutline` is found as
// "star-outline".
addIcons({ checkmarkCircle, star, starOutline });

/** In pixels. */
export const SCHOOL_ROW_HEIGHT = 66;

@Component({
  selector: 'app-school-row',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonIcon, Named],
  template: `
    <button class="school" [attr.aria-pressed]="current()" (click)="chosen.emit()">
      <app-named icon="school" [picture]="school().domainInfo.icon" [name]="school().domainInfo.name" />
      @if (current()) {
        <ion-icon name="checkmark-circle" aria-hidden="true" />
      }
    </button>
    <button class="icon" aria-label="特别关注" [attr.aria-pressed]="followed()" (click)="followTapped.emit()">
      <ion-icon [name]="followed() ? 'star' : 'star-outline'" aria-hidden="true" />
    </button>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      padding-inline-end: 4px;
      border-bottom: 1px solid var(--line);
      background: var(--surface);
    }
    .school {
      display: flex;
      flex: 1;
      align-items: center;
      min-width: 0;
      height: 100%;
      border-radius: 0;
    }
    .school ion-icon {
      flex: none;
      color: var(--blue);
      font-size: 24px;
    }
    .icon {
      color: var(--text-soft);
    }
    .icon[aria-pressed='true'] {
      color: var(--orange);
    }
  `,
})
export class SchoolRow {
  readonly school = input.required<StationSchool>();
  /**
   * Owned by the parent: a tap leaves the star as it is until the parent passes a new value.
   */
  readonly followed = input.required<boolean>();
  readonly chosen = output();
  readonly followTapped = output();

  private readonly currentRet = inject(ProfileService).currentRet;
  /**
   * Compares domains because the current relation and the row can be different objects for the
   * same school. The mark moves by itself when another relation is selected.
   */
  protected readonly current = computed(() => this.school().domain === this.currentRet()?.domain);
}
