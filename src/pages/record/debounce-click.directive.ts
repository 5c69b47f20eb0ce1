import { DestroyRef, Directive, inject, input, output, signal } from '@angular/core';
import { NOT_SENT, Page } from '../../core/navigation/page';

/** Emits one event for several quick taps, `debounceTime` after the last one. */
@Directive({
  selector: '[DebounceClick]',
  host: { '(click)': 'clicked($event)', '[attr.aria-busy]': 'waiting() || null' },
})
export class DebounceClickDirective {
  /** In milliseconds. */
  readonly debounceTime = input(1000);
  readonly debounceClick = output<Event>();
  /** Whether a tap still waits. The button then looks busy, so that users see that the tap worked. */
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
