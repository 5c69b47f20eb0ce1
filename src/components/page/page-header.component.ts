import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { NavService } from '../../core/navigation/nav.service';
import { Page } from '../../core/navigation/page';

/**
 * The header of a page: `<ion-header heading="隐患上报">`. Content is shown on the right, or under the title if it has the
 * attribute `below`. Ionic's toolbar would take several times as long to render.
 */
@Component({
  selector: 'ion-header[heading]',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="bar">
      @if (back() && page.layer !== 'tab') {
        @if (backText()) {
          <button class="link" (click)="nav.back('header')">{{ backText() }}</button>
        } @else {
          <button class="icon" aria-label="返回" (click)="nav.back('header')">
            <svg viewBox="0 0 512 512" aria-hidden="true"><path d="M328 112 184 256l144 144" /></svg>
          </button>
        }
      }
      <h1 class="cut">{{ heading() }}</h1>
      <div class="end"><ng-content /></div>
    </div>
    <ng-content select="[below]" />
  `,
  styles: `
    :host {
      position: relative;
      z-index: 10;
      display: block;
      padding-top: var(--ion-safe-area-top, 0);
      background: var(--surface);
    }
    .bar {
      display: grid;
      /* The title is centred on the screen, unless the buttons beside it need more space. */
      grid-template-columns: minmax(max-content, 1fr) minmax(0, auto) minmax(max-content, 1fr);
      gap: 8px;
      align-items: center;
      height: 51px;
      padding: 0 4px;
      border-bottom: 1px solid var(--line);
    }
    button {
      justify-self: start;
    }
    h1 {
      grid-column: 2;
      font-size: 17px;
    }
    svg {
      width: 24px;
      fill: none;
      stroke: currentColor;
      stroke-linecap: round;
      stroke-linejoin: round;
      stroke-width: 48px;
    }
    .end {
      display: flex;
      justify-self: end;
    }
  `,
})
export class PageHeader {
  readonly heading = input.required<string>();
  /** Whether there is a back button. The tabs of `TabsPage` never have one. */
  readonly back = input(true);
  /** Text of the back button, such as "取消". By default, the button is an arrow. */
  readonly backText = input('');
  protected readonly nav = inject(NavService);
  protected readonly page = inject(Page);
}
