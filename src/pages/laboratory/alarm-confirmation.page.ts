import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { UtilService } from '../../core/dialogs/util.service';
import { Page } from '../../core/navigation/page';
import { SocketService } from '../../core/requests/socket.service';
import { SettingService } from '../../core/setting.service';

/** Modal page that asks for the alarm password and sends the alarm. */
@Component({
  selector: 'app-alarm-confirmation-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <form (submit)="submit(); $event.preventDefault()">
      @if (customize()) {
        <label class="row">
          <span class="name">标题:</span>
          <input
            maxlength="50"
            placeholder="请输入警报类型..."
            [value]="title()"
            (input)="title.set($any($event.target).value)"
          />
        </label>
        <label class="block">
          <span class="name">警报标语:</span>
          <textarea
            rows="3"
            maxlength="100"
            placeholder="请输入警报提示内容..."
            [value]="message()"
            (input)="message.set($any($event.target).value)"
          ></textarea>
        </label>
      }
      <label class="row">
        <span class="name">请输入密码:</span>
        <input
          type="password"
          autocomplete="off"
          maxlength="16"
          placeholder="请输入..."
          [value]="code()"
          (input)="code.set($any($event.target).value)"
        />
      </label>
      <footer>
        <button type="button" class="second" (click)="page.close()">取消</button>
        <button class="main">确定</button>
      </footer>
    </form>
  `,
  styleUrl: '../../components/filters/sheet.css',
  styles: `
    .block,
    .block > .name {
      display: block;
    }
  `,
})
export class AlarmConfirmationPage {
  readonly page = inject<Page<void>>(Page);
  readonly type = input(1);

  private readonly setting = inject(SettingService);
  private readonly socket = inject(SocketService);
  private readonly util = inject(UtilService);

  /** Only alarms of type 5 ("其他") have a title and a message. */
  protected readonly customize = computed(() => this.type() === 5);
  protected readonly title = signal('');
  protected readonly message = signal('');
  protected readonly code = signal('');

  protected submit(): void {
    if (this.page.leaving()) return;
    const problem = this.problem();
    if (problem) return this.util.presentToast(problem);
    // Don't await anything between `problem()` and this call. If the connection broke meanwhile, the alarm would be
    // sent on reconnecting, before the server gets the sender's id.
    this.socket.sendMessage({ type: this.type(), title: this.title(), message: this.message() });
    void this.page.close();
  }

  private problem(): string | undefined {
    if (this.customize() && !this.title()) return '请输入警报标题';
    if (this.customize() && !this.message()) return '请输入警报内容';
    if (!this.code()) return '请输入密码';
    if (this.code() !== this.setting.alarmCode) {
      this.code.set('');
      return '密码错误，请重新输入';
    }
    return this.socket.online() ? undefined : '服务器连接中，请稍等';
  }
}
