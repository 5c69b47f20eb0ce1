import { ChangeDetectionStrategy, Component, ElementRef, computed, effect, inject, input, model } from '@angular/core';
import { Page, type LeaveBy } from '../../core/navigation/page';

export interface Filter<P> {
  /** The panel for setting the filter. */
  panel: P;
  label: string;
  isSet: boolean;
}

/**
 * Filter buttons for a page header. Each button opens a panel below the bar. The content is the open panel:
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
  /** The top of the open panel on the screen, in pixels. Limits the panel's height. */
  protected readonly top = computed(() => this.openPanel() && this.host.getBoundingClientRect().bottom);

  constructor() {
    const page = inject(Page);
    // The header's back button always closes the page.
    const close = (by: LeaveBy) => {
      if (by !== 'header') this.openPanel.set(undefined);
      return by === 'header';
    };
    effect(() => page.askBeforeLeaving(this.openPanel() ? close : undefined));
  }
}
