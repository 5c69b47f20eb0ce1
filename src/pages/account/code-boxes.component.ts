/*
 * Collects a code of six characters in one transparent input laid over six drawn boxes. Typing
 * goes through `checkCode` into the `code` model, and from there back to the input and on to the
 * boxes, so a host that clears the model empties both.
 */
import { ChangeDetectionStrategy, Component, ElementRef, computed, model, viewChild } from '@angular/core';

/** Six boxes that mirror one field, so that a keyboard can fill in the code from the message. */
@Component({
  selector: 'app-code-boxes',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <input
      #field
      type="tel"
      inputmode="numeric"
      autocomplete="one-time-code"
      maxlength="6"
      aria-label="验证码"
      [value]="code()"
      (input)="checkCode(field)"
    />
    @for (value of showCode(); track $index) {
      <i aria-hidden="true" [class.next]="$index === code().length">{{ value }}</i>
    }
  `,
  styles: `
    :host {
      position: relative;
      display: flex;
      gap: 8px;
    }
    input {
      position: absolute;
      inset: 0;
      width: 100%;
      height: 100%;
      border: 0;
      opacity: 0;
    }
    i {
      flex: 1;
      height: 56px;
      border-radius: 10px;
      background: var(--ground);
      font-size: 24px;
      font-style: normal;
      font-weight: 600;
      line-height: 56px;
      text-align: center;
    }
    input:focus ~ .next {
      outline: 2px solid var(--blue);
    }
  `,
})
export class CodeBoxes {
  readonly code = model('');
  /**
   * Pads to six entries: "12" gives "1", "2" and four empty strings. The box at index 2 is then
   * marked as next, and with six characters no box is.
   */
  protected readonly showCode = computed(() => Array.from({ length: 6 }, (_, index) => this.code()[index] ?? ''));
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  /** A complete code closes the keyboard, but sends nothing by itself. */
  protected checkCode(field: HTMLInputElement): void {
    // The slice bounds the model even if the field holds more than `maxlength` allows: "1234567"
    // becomes "123456".
    this.code.set(field.value.slice(0, 6));
    if (field.value.length >= 6) field.blur();
  }

  /**
   * Lets a host put the cursor in the field. Call it only after the view exists, because the
   * required query throws before that.
   */
  focus(): void {
    this.field().nativeElement.focus();
  }
}
