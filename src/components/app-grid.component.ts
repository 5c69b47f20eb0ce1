/*
 * Shows apps as a grid of buttons and emits the clicked one as the very object it was given, so a
 * parent gets back its own type `T` with all its fields.
 */
import { ChangeDetectionStrategy, Component, input, output } from '@angular/core';

/** Apps by icon and name, four to a row. */
@Component({
  selector: 'app-app-grid',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (app of apps(); track $index) {
      <button (click)="opened.emit(app)">
        <img alt="" [src]="app.icon" (error)="showNoPicture($event)" />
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
      padding: 12px 2px;
      font-size: 13px;
      line-height: 1.35;
    }
    img {
      width: 48px;
      height: 48px;
      border-radius: var(--round);
    }
  `,
})
export class AppGrid<T extends { icon?: string; name?: string }> {
  readonly apps = input.required<readonly T[]>();
  readonly opened = output<T>();

  /**
   * Changes the image element only, not the app; Angular writes `src` again only when the bound
   * value changes, so the replacement stays until then.
   */
  protected showNoPicture({ target }: Event): void {
    (target as HTMLImageElement).src = 'assets/imgs/nullpic.svg';
  }
}
