/*
 * Takes the SMS code and offers to send another one. The host page owns the code through a two-way
 * model and supplies the phone number, while this component owns the countdown that locks the
 * resend button. The countdown starts on creation and again after a successful resend. Clearing
 * the model from outside is the signal for a new attempt, and it brings the focus back.
 */
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  computed,
  effect,
  inject,
  input,
  model,
  viewChild,
} from '@angular/core';
import { Page } from '../../core/navigation/page';
import { FocusedDirective } from '../../directives/focused.directive';
import { countdown } from './countdown';
import { sendCode } from './send-code';

/** Six boxes for the SMS code. They show the value of one invisible `input`, because phones can't autofill several. */
@Component({
  selector: 'app-code-entry',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [FocusedDirective],
  template: `
    <div>
      <input
        #field
        focused
        type="tel"
        inputmode="numeric"
        autocomplete="one-time-code"
        maxlength="6"
        aria-label="验证码"
        [value]="code()"
        (input)="checkCode(field)"
        (click)="field.setSelectionRange(6, 6)"
      />
      @for (value of showCode(); track $index) {
        <i aria-hidden="true" [class.next]="$index === code().length">{{ value }}</i>
      }
    </div>
    <button type="button" class="link" [attr.aria-disabled]="resend.isTimeout()" (click)="showSend.run()">
      {{ resend.tips() }}
    </button>
  `,
  styles: `
    :host {
      display: grid;
      gap: 12px;
    }
    div {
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
    button {
      justify-self: start;
      padding: 0;
    }
  `,
})
export class CodeEntry {
  readonly phone = input.required<string>();
  readonly code = model('');
  /**
   * Gives the template exactly six entries, whatever the length of the code: "123" fills three
   * boxes, leaves three empty and marks index 3 as next.
   */
  protected readonly showCode = computed(() => Array.from({ length: 6 }, (_, index) => this.code()[index] ?? ''));
  /**
   * Must be created in a field initialiser or the constructor, because `countdown` injects a
   * `DestroyRef` to stop its timer.
   */
  protected readonly resend = countdown();
  /** Sends another code, unless the countdown is running. */
  protected readonly showSend = sendCode(
    () => (this.resend.isTimeout() ? undefined : this.phone()),
    '发送中',
    () => this.resend.start(),
  );

  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  constructor() {
    // The button therefore begins locked, with the text 重新发送（60）.
    this.resend.start();
    // Focuses the field again when the page clears the code after a failure.
    const page = inject(Page);
    // Remembers whether the last run saw a code, so the empty code at the start isn't taken for a
    // cleared one.
    let entered = false;
    effect(() => {
      // For example, "123456" sets `entered`; when the page then sets the code to an empty string,
      // this condition holds once and the field gets the focus. A page that isn't shown must not
      // pull up the keyboard.
      if (entered && !this.code() && page.shown()) this.field().nativeElement.focus();
      // Reads `code` on every run. Without this, a run with `entered` false would stop before
      // reading it above, and the effect would no longer follow the code.
      entered = !!this.code();
    });
  }

  /** Closes the keyboard once the code is complete. */
  protected checkCode(field: HTMLInputElement): void {
    // Cuts the value to six characters, the length that `isAuth` in the host pages requires.
    this.code.set(field.value.slice(0, 6));
    if (field.value.length >= 6) field.blur();
  }
}
