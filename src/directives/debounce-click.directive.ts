import { DestroyRef, Directive, inject, input, output, signal } from '@angular/core';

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
  private wait?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.wait));
  }

  protected clicked(event: Event): void {
    event.preventDefault();
    event.stopPropagation();
    clearTimeout(this.wait);
    this.waiting.set(true);
    this.wait = setTimeout(() => {
      this.waiting.set(false);
      this.debounceClick.emit(event);
    }, this.debounceTime());
  }
}
