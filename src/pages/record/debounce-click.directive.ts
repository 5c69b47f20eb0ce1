import { DestroyRef, Directive, inject, input, output, signal } from '@angular/core';
import { NOT_SENT, Page } from '../../core/navigation/page';

/** Turns a burst of taps into one action, which runs once the taps have stopped for a while. */
@Directive({
  selector: '[DebounceClick]',
  host: { '(click)': 'clicked($event)', '[attr.aria-busy]': 'waiting() || null' },
})
export class DebounceClickDirective {
  /** The quiet time in milliseconds. */
  readonly debounceTime = input(1000);
  readonly debounceClick = output<Event>();
  /** So that the first tap is seen to count. */
  protected readonly waiting = signal(false);
  private readonly page = inject(Page, { optional: true });
  private wait?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.stopWaiting());
  }

  protected clicked(event: Event): void {
    event.preventDefault();
    event.stopPropagation();
    this.stopWaiting();
    this.waiting.set(true);
    this.page?.sending.set(NOT_SENT);
    this.wait = setTimeout(() => {
      this.stopWaiting();
      this.debounceClick.emit(event);
    }, this.debounceTime());
  }

  private stopWaiting(): void {
    if (!this.waiting()) return;
    clearTimeout(this.wait);
    this.waiting.set(false);
    this.page?.sending.set('');
  }
}
