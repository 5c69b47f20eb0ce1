/*
 * Pairs a plain code input with a button that requests the code. The host supplies the sending
 * function and shares the code through a model, while the countdown between two requests is kept
 * here.
 */
import { ChangeDetectionStrategy, Component, input, model } from '@angular/core';
import { action } from '../../core/requests/action';
import type { Reply } from '../../core/requests/api.service';
import { countdown } from './countdown';

@Component({
  selector: 'app-code-field',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <input
      #field
      inputmode="numeric"
      autocomplete="one-time-code"
      aria-label="验证码"
      placeholder="验证码"
      [value]="code()"
      (input)="code.set(field.value)"
    />
    <button type="button" class="link" [attr.aria-disabled]="resend.isTimeout()" (click)="sendVerifyCode.run()">
      {{ resend.tips() }}
    </button>
  `,
  styleUrl: './field.css',
})
export class CodeField {
  readonly code = model('');
  /** Sends an SMS code to the user, or shows what is wrong with the phone number and returns undefined. */
  readonly send = input.required<() => Promise<Reply<unknown>> | undefined>();

  /**
   * The button reads 发送验证码 at first, 60s后重新发送 right after the start, and 重新发送 once the minute is
   * over.
   */
  protected readonly resend = countdown((left) => `${left}s后重新发送`, '发送验证码');
  /**
   * The first call reads the input signal, the second runs the host's function. During the
   * countdown neither happens, since `aria-disabled` alone doesn't stop a click.
   */
  protected readonly sendVerifyCode = action(() => (this.resend.isTimeout() ? undefined : this.send()()), {
    cover: '发送中',
    silentAfterLeaving: true,
    // The minute starts only after a successful reply, so a failed request can be repeated at
    // once.
    done: () => this.resend.start(),
  });
}
