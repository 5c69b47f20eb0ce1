import { DestroyRef, Directive, ElementRef, afterNextRender, inject } from '@angular/core';

/** The field that a page is opened for: typing can begin at once. */
@Directive({ selector: '[focused]' })
export class FocusedDirective {
  constructor() {
    const field = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    let wait: ReturnType<typeof setTimeout>;
    // A field that is still on its way onto the screen can't take the keyboard.
    afterNextRender(() => (wait = setTimeout(() => field.focus(), 300)));
    inject(DestroyRef).onDestroy(() => clearTimeout(wait));
  }
}
