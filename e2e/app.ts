import { readFileSync } from 'node:fs';
import { test as base, expect, type BrowserContext, type Locator, type Page } from '@playwright/test';
import { startGateway, type Gateway } from '../gateway/server.ts';

export { expect };

/** The sample users and their phone numbers. */
export const PEOPLE = {
  principal: '13800000001',
  teacher: '13800000002',
  dispatcher: '13800000003',
  repairer: '13800000004',
  guard: '13800000005',
  parent: '13800000006',
  police: '13800000007',
  newcomer: '13800000008',
  /** Is a dispatcher in two schools. */
  supervisor: '13800000009',
  /** Has two children at the school, in grades 1 and 3. */
  mother: '13800000010',
} as const;

export type Person = keyof typeof PEOPLE;

/** A small red square, in Base64. */
export const PICTURE =
  'iVBORw0KGgoAAAANSUhEUgAAAAgAAAAICAIAAABLbSncAAAAEUlEQVR4nGM4ISeHFTEMLQkAkL9BAbKfPiIAAAAASUVORK5CYII=';
export const CLIP = readFileSync(new URL('../gateway/clip.mp4', import.meta.url)).toString('base64');

interface NextReply {
  /** The path after the service's prefix: "/document/a.xlsx" for "/storage/document/a.xlsx". */
  path: string;
  status?: number;
  body?: unknown;
  /** In milliseconds. */
  delay?: number;
  /** The service doesn't handle the request, and no reply arrives. */
  drop?: boolean;
  /** The service handles the request, but no reply arrives. */
  lose?: boolean;
}

interface ReceivedRequest {
  method: string;
  path: string;
  url: string;
  headers: Record<string, string | undefined>;
  // Each test knows the fields that it reads.
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  body: any;
}

/** An alert or action sheet. `presented` is false once it starts to close. */
interface Dialog {
  presented: boolean;
}

/** The app on the phone of one user. */
export class Phone {
  constructor(
    readonly page: Page,
    readonly gateway: Gateway,
  ) {}

  /** The page that the user sees. The pages below it stay in the DOM. */
  get front(): Locator {
    return this.page.locator('.ion-page:not(.ion-page-hidden):not(ion-app)').last();
  }

  /** Starts the app and waits for its first page, which would replace a page that the test opens too early. */
  async start(): Promise<void> {
    await this.page.goto(`${this.gateway.url}/?ionic:animated=false`);
    await this.page.locator('ion-nav > .ion-page').first().waitFor({ state: 'attached' });
  }

  async enterCode(person: Person): Promise<void> {
    await this.start();
    await this.page.getByLabel('手机号').fill(PEOPLE[person]);
    await this.page.getByRole('checkbox').check();
    await this.tap('获取验证码');
    await this.page.getByLabel('验证码').fill(await this.code(person));
  }

  async signIn(person: Person): Promise<void> {
    await this.enterCode(person);
    await this.tap('下一步');
    await expect(this.page.getByRole('tablist')).toBeVisible();
  }

  /** Taps a button by a part of its name, which must be unique on the page in front. */
  async tap(name: string | RegExp): Promise<void> {
    await this.front.getByRole('button', { name }).tap();
  }

  /** Taps a button of the dialog that contains `question`, and waits until the dialog has closed. */
  async answer(button: string, question: string | RegExp = ''): Promise<void> {
    const dialog = this.page.locator('ion-alert, ion-action-sheet').filter({ hasText: question });
    const choice = dialog.getByRole('button', { name: button, exact: true });
    const shown = await choice.elementHandle();
    await choice.tap();
    await shown!.waitForElementState('hidden');
  }

  async expectToast(text: string | RegExp): Promise<void> {
    await expect(this.page.getByRole('status').and(this.page.locator('.toast'))).toHaveText(text);
  }

  async tab(name: '待办' | '应用' | '校警联动' | '我的'): Promise<void> {
    const tabs = this.page.locator('app-tabs-page > nav');
    await tabs.getByRole('tab', { name }).tap();
    await expect(tabs.getByRole('tab', { name, selected: true })).toBeVisible();
  }

  /** Opens an app by its icon in the launcher. `category` is needed for icons outside the first category. */
  async openApp(name: string, category?: string): Promise<void> {
    await this.tab('应用');
    if (category) await this.front.getByRole('tab', { name: category }).tap();
    await this.tap(name);
  }

  /** Waits for the user's verification code and returns it. */
  async code(person: Person): Promise<string> {
    let code: string | undefined;
    await expect
      .poll(async () => (code = (await (await fetch(`${this.gateway.url}/_test/codes`)).json())[PEOPLE[person]]))
      .toBeTruthy();
    return code ?? '';
  }

  /** Hides the app, as if the phone were locked, runs `meanwhile` and shows the app again. */
  async leaveApp(meanwhile?: () => Promise<unknown>): Promise<void> {
    const setHidden = (hidden: boolean) =>
      this.page.evaluate((value) => {
        Object.defineProperty(document, 'hidden', { value, configurable: true });
        document.dispatchEvent(new Event('visibilitychange'));
      }, hidden);
    await setHidden(true);
    await meanwhile?.();
    await setHidden(false);
  }

  /** Sets the reply to the next request for a path. A second call sets the reply to the request after it. */
  async answerNext(reply: NextReply): Promise<void> {
    await fetch(`${this.gateway.url}/_test/next`, { method: 'POST', body: JSON.stringify(reply) });
  }

  /** Returns all requests for a path, oldest first. */
  async requests(path: string): Promise<ReceivedRequest[]> {
    const all: ReceivedRequest[] = await (await fetch(`${this.gateway.url}/_test/requests`)).json();
    return all.filter((request) => request.path === path);
  }

  async lastQuery(path: string): Promise<URLSearchParams> {
    const last = (await this.requests(path)).at(-1);
    return new URL(last?.url ?? '', this.gateway.url).searchParams;
  }

  /**
   * Calls a function of `window.browserDevice`. Before "back", waits until no dialog is closing, as users do.
   * Otherwise, the page could close before it sends the request that the user confirmed in the dialog.
   */
  async device<T>(call: string, ...args: unknown[]): Promise<T> {
    if (call === 'back') {
      await this.page.waitForFunction(() =>
        [...document.querySelectorAll<Dialog & HTMLElement>('ion-alert, ion-action-sheet')].every(
          (dialog) => dialog.classList.contains('overlay-hidden') || dialog.presented,
        ),
      );
    }
    return this.page.evaluate(
      ([name, values]) => {
        const { browserDevice } = window as unknown as { browserDevice: Record<string, (...values: unknown[]) => T> };
        return browserDevice[name]!(...values);
      },
      [call, args] as const,
    );
  }

  /** Scans a QR code with the scanner that a button opens. */
  async scan(code: string, button: string | RegExp = '扫一扫'): Promise<void> {
    await this.device('scan', code);
    await this.tap(button);
  }

  async tapNotification(appBundleId: string, recordId: string | number, domain = 'primary'): Promise<void> {
    await this.device('push', 'notificationOpened', { dataType: 'APP', appBundleId, recordId, domain });
  }

  /** Returns the three ways to go back: the back key, the swipe from the edge and the button in the page's header. */
  backActions(): (() => Promise<void>)[] {
    const swipe = async () => {
      const touch = await this.page.context().newCDPSession(this.page);
      const at = (x: number) => ({ touchPoints: [{ x, y: 600 }] });
      await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', ...at(5) });
      for (let x = 25; x <= 325; x += 20) await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', ...at(x) });
      await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    };
    return [() => this.device('back'), swipe, () => this.tap('返回')];
  }

  /** Records the links that the app opens, instead of opening them. Returns a function that lists them. */
  async interceptLinks(): Promise<() => Promise<string[]>> {
    await this.page.evaluate(() => {
      const opened: string[] = [];
      window.open = (address) => void opened.push(String(address)) as never;
      Object.assign(window, { opened });
    });
    return () => this.page.evaluate(() => (window as unknown as { opened: string[] }).opened);
  }

  /** Expects that the page in front has this name and at least these parameters. */
  async expectPage(name: string, params: object): Promise<void> {
    await expect.poll(() => this.device('front')).toMatchObject({ name, params });
  }

  /** Redirects the cloud storage to the gateway. Returns a function that redirects an address in the same way. */
  async redirectCloudStorage(): Promise<(address: string) => string> {
    const cloud = /^https:\/\/storage\.oss-cn-hangzhou\.aliyuncs\.com/;
    const toGateway = (address: string) => address.replace(cloud, `${this.gateway.url}/storage`);
    await this.page.route(cloud, async (route) =>
      route.fulfill({ response: await route.fetch({ url: toGateway(route.request().url()) }) }),
    );
    return toGateway;
  }

  /** Resolves with false if there is no such page. */
  open(name: string, params: Record<string, unknown> = {}): Promise<boolean> {
    return this.device('open', name, params);
  }
}

interface Fixtures {
  phone: Phone;
  /** Starts the app on another phone and signs a user in. All phones share one gateway. */
  phoneOf: (person: Person) => Promise<Phone>;
  startedBefore: boolean;
  errors: string[];
}

/**
 * Collects the errors of a browser page in `errors`. With `startedBefore`, also makes the app skip the steps of its
 * first start.
 */
async function prepare(page: Page, errors: string[], startedBefore: boolean): Promise<void> {
  page.on('pageerror', (error) => errors.push(error.stack ?? String(error)));
  page.on('console', (message) => {
    if (message.type() === 'error' && !message.text().startsWith('Failed to load resource'))
      errors.push(message.text());
  });
  if (!startedBefore) return;
  await page.addInitScript(() => {
    // Frames run this script, too. In some of them, such as those with an error page, `localStorage` throws an error.
    if (self !== top) return;
    localStorage.setItem('app.firstIn', 'true');
    localStorage.setItem('app.firstAgreement', 'true');
    localStorage.setItem('app.AgreementVersion', '"1"');
  });
}

/**
 * Defines a journey. Each worker has its own gateway, which is reset before each test. Errors in the console fail the
 * test, except for failed requests.
 */
export const test = base.extend<Fixtures, { gateway: Gateway }>({
  gateway: [
    async ({}, use) => {
      const gateway = await startGateway({ app: 'dist/check' });
      await use(gateway);
      await gateway.close();
    },
    { scope: 'worker' },
  ],
  startedBefore: [true, { option: true }],
  errors: async ({}, use) => {
    const errors: string[] = [];
    await use(errors);
    expect(errors, 'errors in the console').toEqual([]);
  },
  phone: async ({ page, gateway, startedBefore, errors }, use) => {
    gateway.reset();
    await prepare(page, errors, startedBefore);
    await use(new Phone(page, gateway));
  },
  phoneOf: async ({ browser, gateway, errors }, use) => {
    const contexts: BrowserContext[] = [];
    await use(async (person) => {
      const context = await browser.newContext();
      contexts.push(context);
      const page = await context.newPage();
      await prepare(page, errors, true);
      const phone = new Phone(page, gateway);
      await phone.signIn(person);
      return phone;
    });
    await Promise.all(contexts.map((context) => context.close()));
  },
});
