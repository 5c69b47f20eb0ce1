/*
 * Shows a button for each app that the parent passes in and emits the tapped app unchanged. No
 * choice is stored here: the parent decides what a tap means and passes in a new set of ids.
 * Without a set, `aria-pressed` is absent and the styles draw no badge, while an empty set still
 * gives every app a "+".
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';
import { AppIcon } from '../../directives/app-icon.directive';

/** A grid of app icons with names, four to a row. */
@Component({
  selector: 'app-app-grid',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [AppIcon],
  template: `
    @for (app of apps(); track $index) {
      <button [attr.aria-pressed]="chosenIds()?.has(app.id ?? '')" (click)="opened.emit(app)">
        <img alt="" draggable="false" [appIcon]="app.icon" />
        {{ app.name }}
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(4, 1fr);
    }
    button {
      display: grid;
      align-content: start;
      justify-items: center;
      gap: 8px;
      padding: 12px 3px;
      font-size: 13px;
      line-height: 1.35;
      text-wrap: balance;
    }
    button[aria-pressed] {
      position: relative;
    }
    button[aria-pressed]::after {
      content: '+';
      position: absolute;
      top: 4px;
      right: calc(50% - 32px);
      width: 20px;
      border-radius: 50%;
      background: var(--blue);
      color: #fff;
      font-size: 18px;
      line-height: 20px;
    }
    button[aria-pressed='true']::after {
      content: '-';
      background: var(--red);
    }
    img {
      width: 48px;
      height: 48px;
      border-radius: var(--round);
    }
  `,
})
export class AppGrid<T extends { id?: string; icon?: string; name?: string }> {
  /**
   * Buttons are tracked by position, so an app may occur twice, and after a change a button is
   * reused for the app now in its place.
   */
  readonly apps = input.required<readonly T[]>();
  /** If set, chosen apps have a "-" for removing them, and others a "+". */
  readonly chosenIds = input<ReadonlySet<string>>();
  readonly opened = output<T>();
}
