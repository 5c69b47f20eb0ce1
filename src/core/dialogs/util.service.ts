import { Injectable, inject, signal, untracked } from '@angular/core';
import type { AlertOptions } from '@ionic/core';
import { onPhone, platform } from '../device/device';
import { OTHER_APPS } from '../device/other-apps';

/** Payload of "todo:change": every counter, or the app ids whose counters to load again, joined by ",". */
export type TodoChange = true | string;

export const SIGNED_ELSEWHERE = '您的账号已在其他设备上登录，请重新登录或检查密码是否泄露';

const HTTP_ERRORS: Record<number, string> = {
  1001: '抱歉：获取数据失败',
  1002: '抱歉：接口访问失败',
  1004: '抱歉：您无权限访问',
};

/** What a refusal means when the server doesn't say. */
export function refusalText(status = 0): string {
  return HTTP_ERRORS[status] ?? '抱歉：操作失败，请重试';
}

interface Question {
  header?: string;
  subHeader?: string;
  message?: string;
  /** The refusing button; without it there is only one to press. */
  cancel?: string;
  ok?: string;
  /** False: a tap beside the alert doesn't close it. */
  backdropDismiss?: boolean;
  cssClass?: string;
}

interface Choice<T> {
  text: string;
  value: T;
  /** It is in force, and stands out. */
  chosen?: boolean;
}

/** What every screen tells the user and asks of the device. One cover and one toast at a time. */
@Injectable({ providedIn: 'root' })
export class UtilService {
  /** The cover over the screen while something is sent. */
  readonly cover = signal<{ text: string } | undefined>(undefined);
  readonly toast = signal('');
  private fading?: ReturnType<typeof setTimeout>;
  /** How long the toast is to be seen, in milliseconds. */
  private time = 0;
  /** Said once nothing else is. */
  private later = '';
  private readonly otherApps = inject(OTHER_APPS);
  private readonly todoListeners = new Set<(change: TodoChange) => void>();
  /** What the open alerts and sheets say. */
  private readonly asked = new Set<string>();
  /** Until the last question stands. */
  coming: Promise<unknown> = Promise.resolve();

  constructor() {
    document.addEventListener('visibilitychange', () => this.fade());
  }

  /**
   * Shows the cover, unless one is up. The answer closes it, and only it, and tells whether the user was still waiting:
   * nothing is opened or said for whoever has closed it before, nor for a second tap.
   */
  presentLoading(text = '加载中'): () => boolean {
    if (this.cover()) return () => false;
    const cover = { text };
    this.cover.set(cover);
    return () => {
      const waited = this.cover() === cover;
      if (waited) this.dismissLoading();
      return waited;
    };
  }

  dismissLoading(): void {
    this.cover.set(undefined);
  }

  /** What is said last counts: a failure doesn't outlast the success after it. Only the end of the sign-in does. */
  presentToast(text: string, time = 2000): void {
    // An effect that says something isn't to say it again whenever it fades.
    if (!text || untracked(this.toast) === SIGNED_ELSEWHERE) return;
    this.toast.set(text);
    this.time = time;
    this.fade();
  }

  /** The time in which it can be read begins anew whenever the app comes back to the front. */
  private fade(): void {
    clearTimeout(this.fading);
    if (document.hidden) return;
    this.fading = setTimeout(() => {
      const next = this.toast() === SIGNED_ELSEWHERE ? '' : this.later;
      this.clear();
      this.presentToast(next);
    }, this.time);
  }

  private clear(): void {
    this.later = '';
    this.toast.set('');
  }

  /** With another try the outcome of the last one is void. */
  dismissToast(): void {
    if (untracked(this.toast) !== SIGNED_ELSEWHERE) this.clear();
  }

  /**
   * For what is read again behind the user's back: it can't be taken for the fate of what was just sent, and waits until
   * that has been read.
   */
  presentLoadFailure(message: string): void {
    const [text, said] = [`加载失败：${message}`, untracked(this.toast)];
    if (!message) return;
    if (said && said !== text) this.later = text;
    else this.presentToast(text);
  }

  presentAlert(text: string): void {
    void this.ask({ message: text });
  }

  /** Shows the same alert as `presentAlert`, with "确认" on its button. */
  ionAlert(text: string): void {
    void this.ask({ message: text, ok: '确认' });
  }

  httpError(status?: number): void {
    this.presentToast(refusalText(status));
  }

  /** Asks with an alert; true only through the confirming button. */
  async ask({ cancel, ok = '确定', ...question }: Question): Promise<boolean> {
    const buttons = [...(cancel ? [{ text: cancel, role: 'cancel' }] : []), { text: ok, role: 'ok' }];
    return (await this.answerTo({ ...question, buttons }))?.role === 'ok';
  }

  /** Asks "是" or "否"; undefined when the alert closes without either. */
  async decide(message: string, { header = '提示', yes = '是', no = '否' } = {}): Promise<boolean | undefined> {
    const buttons = [
      { text: no, role: 'no' },
      { text: yes, role: 'yes' },
    ];
    const answer = await this.answerTo({ header, message, buttons });
    return answer?.role === 'yes' || (answer?.role === 'no' ? false : undefined);
  }

  /** Asks for a line of text, which may be empty; undefined when it is taken back. */
  async askFor(placeholder: string, value: string, question: { header: string; message?: string }) {
    const buttons = [
      { text: '取消', role: 'cancel' },
      { text: '确定', role: 'ok' },
    ];
    const inputs = [{ name: 'text', placeholder, value }];
    const answer = await this.answerTo<{ values: { text: string } }>({ ...question, inputs, buttons });
    return answer?.role === 'ok' ? answer.data?.values.text : undefined;
  }

  private answerTo<T>({ header = '提示', ...question }: AlertOptions) {
    return this.once<T>([header, question.subHeader, question.message], () => this.makeAlert({ header, ...question }));
  }

  /** An open alert, whose texts can change. */
  async alert(options: AlertOptions): Promise<HTMLIonAlertElement> {
    const alert = this.makeAlert(options);
    await this.present(alert);
    return alert;
  }

  private present(dialog: Promise<HTMLIonAlertElement | HTMLIonActionSheetElement>): Promise<unknown> {
    return (this.coming = dialog.then((made) => made.present()).catch(() => undefined));
  }

  private async makeAlert(options: AlertOptions): Promise<HTMLIonAlertElement> {
    const [{ alertController }, { defineCustomElement }] = await Promise.all([
      import('./dialog-controllers'),
      import('@ionic/core/components/ion-alert.js'),
    ]);
    defineCustomElement();
    return alertController.create(options);
  }

  /** Lets the user choose one of several actions; undefined when none is taken. The header may be empty. */
  async choose<T>(header: string, choices: Choice<T>[], cancel = '取消'): Promise<T | undefined> {
    const answer = await this.once<{ value: T }>([header, ...choices.map(({ text }) => text)], async () => {
      const [{ actionSheetController }, { defineCustomElement }] = await Promise.all([
        import('./dialog-controllers'),
        import('@ionic/core/components/ion-action-sheet.js'),
      ]);
      defineCustomElement();
      return actionSheetController.create({
        header: header || undefined,
        buttons: [
          ...choices.map(({ text, value, chosen }) => ({
            text,
            data: { value },
            role: chosen ? 'selected' : undefined,
          })),
          { text: cancel, role: 'cancel' },
        ],
      });
    });
    return answer?.data?.value;
  }

  /** A second tap doesn't ask again what is being asked: it gets no answer. */
  private async once<T>(texts: unknown[], make: () => Promise<HTMLIonAlertElement | HTMLIonActionSheetElement>) {
    const question = texts.join('\n');
    if (this.asked.has(question)) return undefined;
    this.asked.add(question);
    try {
      const dialog = make();
      // Listens first: a quick tap closes a dialog before it stands.
      const answer = dialog.then((made) => made.onWillDismiss<T>());
      void this.present(dialog);
      return await answer;
    } finally {
      this.asked.delete(question);
    }
  }

  /** Starts another installed app, once the user has agreed: by its package on Android, by its address on iOS. */
  async openApp(app: { name: string; url?: string; package?: string }): Promise<void> {
    if (!app.url || !app.package) return this.presentAlert('找不到该应用');
    const apps = await this.otherApps();
    if (!this.isIos() && !(await apps.has(app.package))) return this.presentAlert('您未安装该应用');
    if (!(await this.ask({ subHeader: `打开 “${app.name}”`, cancel: '取消' }))) return;
    if (!(await apps.open(this.isIos() ? app.url : app.package))) this.presentAlert('打开应用失败');
  }

  isMobile(): boolean {
    return onPhone;
  }

  isAndroid(): boolean {
    return platform === 'android';
  }

  isIos(): boolean {
    return platform === 'ios';
  }

  /** Tells the to-do counters that something was done, reported or has arrived. */
  eventsPublish(_topic: 'todo:change', change: TodoChange): void {
    this.todoListeners.forEach((listener) => listener(change));
  }

  /** The answer ends the subscription. */
  eventsSubscribe(_topic: 'todo:change', listener: (change: TodoChange) => void): () => void {
    this.todoListeners.add(listener);
    return () => this.todoListeners.delete(listener);
  }
}
