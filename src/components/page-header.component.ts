import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { NavService } from '../core/nav.service';
import { Page } from '../core/page';

/**
 * The head of a page: `<ion-header heading="隐患上报">`. Buttons inside it stand on the right;
 * what carries `below` (a search field, tabs) stands under the title. No page is seen before its head is made, so this
 * one consists of plain elements: Ionic's take several times as long.
 */
@Component({
  selector: 'ion-header[heading]',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="bar">
      @if (back() && page.place !== 'tab') {
        @if (leave()) {
          <button class="link" (click)="nav.back('header')">{{ leave() }}</button>
        } @else {
          <button class="icon" aria-label="返回" (click)="nav.back('header')">
            <svg viewBox="0 0 512 512" aria-hidden="true"><path d="M328 112 184 256l144 144" /></svg>
          </button>
        }
      }
      <h1>{{ heading() }}</h1>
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
      position: relative;
      display: flex;
      align-items: center;
      height: 51px;
      padding: 0 4px;
      border-bottom: 1px solid var(--line);
    }
    /* In the middle of the screen, whatever stands beside it. */
    h1 {
      position: absolute;
      inset: 0 90px;
      overflow: hidden;
      font-size: 17px;
      line-height: 50px;
      text-align: center;
      text-overflow: ellipsis;
      white-space: nowrap;
      pointer-events: none;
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
      margin-inline-start: auto;
    }
  `,
})
export class PageHeader {
  readonly heading = input.required<string>();
  /** False where a choice is expected. */
  readonly back = input(true);
  /** A word in place of the arrow, for what is cancelled rather than left. */
  readonly leave = input('');
  protected readonly nav = inject(NavService);
  protected readonly page = inject(Page);
}
