import { ChangeDetectionStrategy, Component, ElementRef, computed, effect, inject, input, model } from '@angular/core';
import { Page, type LeaveBy } from '../core/navigation/page';

export interface Filter<P> {
  /** The name of the panel in which the user sets the filter. */
  panel: P;
  label: string;
  isSet: boolean;
}

/**
 * Filter buttons for a page header. A tap on a button opens its panel below the bar. A tap outside the panel or the
 * back key closes the panel. The content is the open panel:
 * `<app-filter-bar [filters]="filters()" [(openPanel)]="panel">…</app-filter-bar>`.
 */
@Component({
  selector: 'app-filter-bar',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div class="filters">
      @for (filter of filters(); track filter.panel) {
        <button
          class="dropdown"
          [class.set]="filter.isSet || openPanel() === filter.panel"
          [attr.aria-expanded]="openPanel() === filter.panel"
          (click)="openPanel.set(openPanel() === filter.panel ? undefined : filter.panel)"
        >
          <span class="cut">{{ filter.label }}</span>
        </button>
      }
    </div>
    @if (openPanel()) {
      <button class="backdrop" aria-label="关闭" (click)="openPanel.set(undefined)"></button>
      <div class="panel" [style.--top.px]="top()"><ng-content /></div>
    }
  `,
  styles: `
    :host {
      display: block;
      position: relative;
    }
    .filters {
      display: flex;
    }
    .filters button {
      flex: 1;
      min-width: 0;
      padding: 0 8px;
    }
    .set {
      color: var(--blue);
      font-weight: 600;
    }
    .backdrop {
      position: absolute;
      inset: 100% 0 auto;
      width: 100%;
      height: 100vh;
      border-radius: 0;
      background: rgb(0 0 0 / 40%);
    }
    .panel {
      position: absolute;
      inset: 100% 0 auto;
      max-height: min(70vh, 100vh - var(--top) - env(safe-area-inset-bottom));
      border-top: 1px solid var(--line);
      border-radius: 0 0 var(--round) var(--round);
      background: var(--surface);
      overflow: hidden auto;
    }
  `,
})
export class FilterBar<P extends string> {
  readonly filters = input.required<readonly Filter<P>[]>();
  readonly openPanel = model<P | undefined>();
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /** Distance of the open panel from the top of the screen, in pixels. Limits the height of the panel. */
  protected readonly top = computed(() => this.openPanel() && this.host.getBoundingClientRect().bottom);

  constructor() {
    const page = inject(Page);
    // The back button in the header closes the page even if a panel is open.
    const close = (by: LeaveBy) => {
      if (by !== 'header') this.openPanel.set(undefined);
      return by === 'header';
    };
    effect(() => page.askBeforeLeaving(this.openPanel() ? close : undefined));
  }
}
