import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  effect,
  inject,
  input,
  model,
  output,
} from '@angular/core';

export interface Tab {
  label?: string;
}

/** Tabs for a page header. `counts` adds badges, such as the number of to-dos. */
@Component({
  selector: 'app-tabs',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @for (tab of tabs(); track tab) {
      <button
        role="tab"
        [attr.aria-selected]="tab === chosen()"
        (click)="tab === chosen() ? reselected.emit() : chosen.set(tab)"
      >
        {{ tab.label }}
        @if (counts()[$index]; as count) {
          <span class="badge">{{ count > 99 ? '99+' : count }}</span>
        }
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      padding: 0 8px;
      overflow: auto hidden;
      scrollbar-width: none;
    }
    button {
      position: relative;
      flex: 1 0 auto;
      padding: 0 8px;
      border-radius: 0;
      color: var(--text-soft);
      white-space: nowrap;
    }
    [aria-selected='true'] {
      color: var(--blue);
      font-weight: 600;
    }
    [aria-selected='true']::after {
      content: '';
      position: absolute;
      right: calc(50% - 14px);
      bottom: 4px;
      width: 28px;
      height: 3px;
      border-radius: 2px;
      background: var(--blue);
    }
    .badge {
      display: inline-block;
      font-weight: 400;
    }
  `,
  host: { role: 'tablist' },
})
export class Tabs<T extends Tab> {
  readonly tabs = input.required<readonly T[]>();
  readonly counts = input<readonly number[]>([]);
  readonly chosen = model.required<T>();
  /** Emits on a tap on the chosen tab, for a reload. */
  readonly reselected = output();

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const showChosen = () => {
      const tab = host.querySelector<HTMLElement>('[aria-selected="true"]');
      if (tab) host.scrollLeft = tab.offsetLeft - host.offsetLeft - (host.clientWidth - tab.offsetWidth) / 2;
    };
    effect(() => {
      this.chosen();
      requestAnimationFrame(showChosen);
    });
    // While another page covers this one, the tabs have no width and can't scroll. They scroll when they reappear.
    const resized = new ResizeObserver(showChosen);
    resized.observe(host);
    inject(DestroyRef).onDestroy(() => resized.disconnect());
  }
}
