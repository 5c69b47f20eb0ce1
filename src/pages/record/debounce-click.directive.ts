import { DestroyRef, Directive, inject, input, output, signal } from '@angular/core';
import { NOT_SENT, Page } from '../../core/navigation/page';

/** Combines taps in quick succession into one event, emitted when no further tap has followed for `debounceTime`. */
@Directive({
  selector: '[DebounceClick]',
  host: { '(click)': 'clicked($event)', '[attr.aria-busy]': 'waiting() || null' },
})
export class DebounceClickDirective {
  /** In milliseconds. */
  readonly debounceTime = input(1000);
  readonly debounceClick = output<Event>();
  /** Whether the directive waits for further taps. The button then looks busy, to show the tap's effect. */
  protected readonly waiting = signal(false);
  private readonly page = inject(Page, { optional: true });
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.stopWaiting());
  }

  protected clicked(event: Event): void {
    event.preventDefault();
    event.stopPropagation();
    this.stopWaiting();
    this.waiting.set(true);
    this.page?.sending.set(NOT_SENT);
    this.timer = setTimeout(() => {
      this.stopWaiting();
      this.debounceClick.emit(event);
    }, this.debounceTime());
  }

  private stopWaiting(): void {
    if (!this.waiting()) return;
    clearTimeout(this.timer);
    this.waiting.set(false);
    this.page?.sending.set('');
  }
}
