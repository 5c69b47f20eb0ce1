import { DestroyRef, Directive, ElementRef, afterNextRender, inject } from '@angular/core';

/** Focuses a field when its page opens, so that the user can start typing. */
@Directive({ selector: '[focused]' })
export class FocusedDirective {
  constructor() {
    const field = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    let timer: ReturnType<typeof setTimeout>;
    // The keyboard wouldn't open before the page has slid in.
    afterNextRender(() => (timer = setTimeout(() => field.focus(), 300)));
    inject(DestroyRef).onDestroy(() => clearTimeout(timer));
  }
}
