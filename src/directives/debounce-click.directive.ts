import { DestroyRef, Directive, inject, input, output } from '@angular/core';

/** Turns a burst of taps into one action, which runs once the taps have stopped for a while. */
@Directive({ selector: '[DebounceClick]', host: { '(click)': 'clicked($event)' } })
export class DebounceClickDirective {
  /** The quiet time in milliseconds. */
  readonly debounceTime = input(1000);
  readonly debounceClick = output<Event>();
  private wait?: ReturnType<typeof setTimeout>;

  constructor() {
    inject(DestroyRef).onDestroy(() => clearTimeout(this.wait));
  }

  protected clicked(event: Event): void {
    event.preventDefault();
    event.stopPropagation();
    clearTimeout(this.wait);
    this.wait = setTimeout(() => this.debounceClick.emit(event), this.debounceTime());
  }
}
