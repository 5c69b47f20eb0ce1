import { Injectable, inject, signal, untracked } from '@angular/core';
import type { AlertOptions } from '@ionic/core';
import { onPhone, platform } from '../device/device';
import { OTHER_APPS } from '../device/other-apps';

/** The to-do counts to reload: `true` for all, or the ids of their apps, joined by ",". */
export type TodoChange = true | string;

export const SIGNED_ELSEWHERE = '您的账号已在其他设备上登录，请重新登录或检查密码是否泄露';

const REFUSAL_TEXTS: Record<number, string> = {
  1001: '抱歉：获取数据失败',
  1002: '抱歉：接口访问失败',
  1004: '抱歉：您无权限访问',
};

/** Returns the default message for a refused request. */
export function refusalText(status = 0): string {
  return REFUSAL_TEXTS[status] ?? '抱歉：操作失败，请重试';
}

interface Question {
  header?: string;
  subHeader?: string;
  message?: string;
  /** Label of the cancel button, which is missing by default. */
  cancel?: string;
  ok?: string;
  /** Whether a tap beside the alert closes it. True by default. */
  backdropDismiss?: boolean;
  cssClass?: string;
}

interface Choice<T> {
  text: string;
  value: T;
  /** Whether this is the current choice, which is highlighted. */
  chosen?: boolean;
}

/** Shows the cover, toasts, alerts and action sheets. There is only one cover and one toast at a time. */
@Injectable({ providedIn: 'root' })
export class UtilService {
  readonly cover = signal<{ text: string } | undefined>(undefined);
  readonly toast = signal('');
  private toastTimer?: ReturnType<typeof setTimeout>;
  private toastMs = 0;
  private nextToast = '';
  private readonly otherApps = inject(OTHER_APPS);
  private readonly todoListeners = new Set<(change: TodoChange) => void>();
  private readonly openQuestions = new Set<string>();
  /** Resolves when the latest alert or action sheet is displayed. */
  dialogDisplayed: Promise<unknown> = Promise.resolve();

  constructor() {
    document.addEventListener('visibilitychange', () => this.restartToastTimer());
  }

  /**
   * Shows the cover and returns a function that closes it. The function returns false if the user has already closed
   * the cover. If another caller has already opened the cover, the function doesn't close it and returns false.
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

  /** Shows a toast instead of the present one, unless that is `SIGNED_ELSEWHERE`. */
  presentToast(text: string, time = 2000): void {
    // Uses `untracked`, because an effect that shows a toast would otherwise run again when the toast disappears.
    if (!text || untracked(this.toast) === SIGNED_ELSEWHERE) return;
    this.toast.set(text);
    this.toastMs = time;
    this.restartToastTimer();
  }

  /** Hides the toast after `toastMs` in the foreground, and then shows `nextToast`, if any. */
  private restartToastTimer(): void {
    clearTimeout(this.toastTimer);
    if (document.hidden) return;
    this.toastTimer = setTimeout(() => {
      const next = this.toast() === SIGNED_ELSEWHERE ? '' : this.nextToast;
      this.removeToasts();
      this.presentToast(next);
    }, this.toastMs);
  }

  private removeToasts(): void {
    this.nextToast = '';
    this.toast.set('');
  }

  /** Hides the toast, unless it is `SIGNED_ELSEWHERE`. */
  dismissToast(): void {
    if (untracked(this.toast) !== SIGNED_ELSEWHERE) this.removeToasts();
  }

  /**
   * Shows that loading in the background has failed. Lets the present toast finish first, because it may be the result
   * of the user's own request.
   */
  presentLoadFailure(message: string): void {
    const text = `加载失败：${message}`;
    const current = untracked(this.toast);
    if (!message) return;
    if (current && current !== text) this.nextToast = text;
    else this.presentToast(text);
  }

  presentAlert(text: string): void {
    void this.ask({ message: text });
  }

  /** Works like `presentAlert`, but the button says "确认". */
  ionAlert(text: string): void {
    void this.ask({ message: text, ok: '确认' });
  }

  /** Shows that a request was refused. `status` is the service's code, not an HTTP status. */
  httpError(status?: number): void {
    this.presentToast(refusalText(status));
  }

  /** Asks with an alert. Returns true only if the user taps the confirming button. */
  async ask({ cancel, ok = '确定', ...question }: Question): Promise<boolean> {
    const buttons = [...(cancel ? [{ text: cancel, role: 'cancel' }] : []), { text: ok, role: 'ok' }];
    return (await this.askWithAlert({ ...question, buttons }))?.role === 'ok';
  }

  /** Returns undefined if the user closes the alert without an answer. */
  async askYesOrNo(message: string, { header = '提示', yes = '是', no = '否' } = {}): Promise<boolean | undefined> {
    const buttons = [
      { text: no, role: 'no' },
      { text: yes, role: 'yes' },
    ];
    const answer = await this.askWithAlert({ header, message, buttons });
    return answer?.role === 'yes' || (answer?.role === 'no' ? false : undefined);
  }

  /** Asks for a line of text, which may be empty. Returns undefined if the user cancels. */
  async askForText(placeholder: string, value: string, question: { header: string; message?: string }) {
    const buttons = [
      { text: '取消', role: 'cancel' },
      { text: '确定', role: 'ok' },
    ];
    const inputs = [{ name: 'text', placeholder, value }];
    const answer = await this.askWithAlert<{ values: { text: string } }>({ ...question, inputs, buttons });
    return answer?.role === 'ok' ? answer.data?.values.text : undefined;
  }

  private askWithAlert<T>({ header = '提示', ...question }: AlertOptions) {
    return this.openOnce<T>([header, question.subHeader, question.message], () =>
      this.createAlert({ header, ...question }),
    );
  }

  /** Opens an alert and returns it, so that its texts can be changed. */
  async alert(options: AlertOptions): Promise<HTMLIonAlertElement> {
    const alert = this.createAlert(options);
    await this.present(alert);
    return alert;
  }

  private present(dialog: Promise<HTMLIonAlertElement | HTMLIonActionSheetElement>): Promise<unknown> {
    return (this.dialogDisplayed = dialog.then((made) => made.present()).catch(() => undefined));
  }

  private async createAlert(options: AlertOptions): Promise<HTMLIonAlertElement> {
    const [{ alertController }, { defineCustomElement }] = await Promise.all([
      import('./dialog-controllers'),
      import('@ionic/core/components/ion-alert.js'),
    ]);
    defineCustomElement();
    return alertController.create(options);
  }

  /** Asks with an action sheet. Returns the value of the chosen action, or undefined if the user cancels. */
  async choose<T>(header: string, choices: Choice<T>[], cancel = '取消'): Promise<T | undefined> {
    const answer = await this.openOnce<{ value: T }>([header, ...choices.map(({ text }) => text)], async () => {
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

  /** Shows a dialog and returns its answer, or undefined if the same dialog is already open. */
  private async openOnce<T>(texts: unknown[], make: () => Promise<HTMLIonAlertElement | HTMLIonActionSheetElement>) {
    const question = texts.join('\n');
    if (this.openQuestions.has(question)) return undefined;
    this.openQuestions.add(question);
    try {
      const dialog = make();
      // Listens before the dialog is displayed, because a quick tap can close a dialog that is still opening.
      const answer = dialog.then((made) => made.onWillDismiss<T>());
      void this.present(dialog);
      return await answer;
    } finally {
      this.openQuestions.delete(question);
    }
  }

  /** Asks the user, then opens another app: by `package` on Android, by `url` on iOS. */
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

  /** Makes `TodoCount` reload the counts in `change`. */
  eventsPublish(_topic: 'todo:change', change: TodoChange): void {
    this.todoListeners.forEach((listener) => listener(change));
  }

  eventsSubscribe(_topic: 'todo:change', listener: (change: TodoChange) => void): () => void {
    this.todoListeners.add(listener);
    return () => this.todoListeners.delete(listener);
  }
}
