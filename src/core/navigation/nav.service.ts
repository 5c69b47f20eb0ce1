import {
  EnvironmentInjector,
  Injectable,
  computed,
  effect,
  inject,
  signal,
  untracked,
  type InputSignal,
  type Type,
} from '@angular/core';
import { LASTING, closeDialogs } from '../dialogs/dialogs';
import { UtilService } from '../dialogs/util.service';
import { ProfileService, type OwnRelation, type Relation } from '../profile.service';
import { Page, type Layer, type LeaveBy, type Params } from './page';
import { PageHost } from './page-host';

type Loader = () => Promise<Type<unknown>>;

/** Loads the component of a page. Pages that share a component differ in their `preset` inputs. */
export type PageEntry = Loader | { page: Loader; preset: Record<string, unknown> };

/** The type of the list of all pages. `src/app/pages.ts` extends this interface, because core can't import pages. */
export interface Pages {}

export type PageName = keyof Pages;
type LoaderOf<K extends PageName> = Pages[K] extends { page: infer L } ? L : Pages[K];
type PageOf<K extends PageName> =
  LoaderOf<K> extends () => Promise<infer T extends Type<unknown>> ? InstanceType<T> : never;

/** The parameters of a page, which are its signal inputs. */
export type ParamsOf<K extends PageName> = {
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  [P in keyof PageOf<K> as PageOf<K>[P] extends InputSignal<any> ? P : never]?: PageOf<K>[P] extends InputSignal<
    infer T
  >
    ? T
    : never;
};

/** The result that a page returns when it closes: `R` in the page's public field `page: Page<R>`. */
export type ResultOf<K extends PageName> = PageOf<K> extends { page: Page<infer R> } ? R : unknown;

const NOT_OPENED = '页面打开失败，请重试';

interface ModalOptions {
  backdropDismiss?: boolean;
  cssClass?: string;
  breakpoints?: number[];
  initialBreakpoint?: number;
}

/**
 * Opens pages by their names, and closes them. The app has no routes and no browser history.
 *
 * Each page injects its own instance, so that new pages start in the relation of their opener. Tabs share the instance
 * of `TabsPage`.
 */
@Injectable({ providedIn: 'root' })
export class NavService {
  private readonly host = inject(PageHost);
  private readonly environment = inject(EnvironmentInjector);
  private readonly profile = inject(ProfileService);
  private readonly util = inject(UtilService);
  private readonly stack = signal<Page[]>([]);
  /** The pages in the stack, from bottom to top, without modal pages and popovers. */
  readonly pages = this.stack.asReadonly();
  private readonly overlays = signal<Page[]>([]);
  private readonly overlayElements = new Map<Page, HTMLIonModalElement | HTMLIonPopoverElement>();
  /** The page of the selected tab. Undefined unless `TabsPage` is open. */
  readonly tab = signal<Page | undefined>(undefined);

  private readonly top = computed(() => {
    const top = this.stack().at(-1);
    return top?.name === 'TabsPage' ? (this.tab() ?? top) : top;
  });
  /** The page that the user sees, which can be a modal page or a popover. */
  readonly front = computed(() => this.overlays().at(-1) ?? this.top());

  private navElement?: HTMLIonNavElement;
  private entries: Readonly<Record<string, PageEntry>> = {};
  private readonly resultCallbacks = new Map<Page, { opener?: Page; resolve: (result: unknown) => void }>();
  /** The last navigation step, and the page that is being opened. All instances share this object. */
  private readonly steps: { last: Promise<unknown>; opening?: { name: PageName; opened: Promise<unknown> } } = {
    last: Promise.resolve(),
  };
  /**
   * The instance from which all others inherit. New pages refer to it, because the instance of their opener would keep
   * the opener in memory.
   */
  private readonly rootInstance = this;
  /** The page that injected this instance. Undefined for services in 'root'. */
  private readonly page?: Page;

  constructor() {
    this.profile.followFrontPage(() => this.front()?.relation);
    this.host.providersOf = (page) => [
      { provide: NavService, useValue: Object.create(this, { page: { value: page } }) },
      { provide: ProfileService, useValue: page.relation ? this.profile.actingIn(page.relation) : this.profile },
    ];
  }

  /** Sets the element that displays the pages, and the pages that can be opened. Called once, by the root component. */
  attach(element: HTMLIonNavElement, entries: Readonly<Record<string, PageEntry>>): void {
    this.navElement = element;
    this.entries = entries;
    element.delegate = this.host;
    // Android has its own back gesture. Together with Ionic's gesture, one swipe would go back twice.
    const canSwipe = !this.util.isAndroid();
    effect(() => (element.swipeGesture = canSwipe && !this.top()?.interceptsBack()), { injector: this.environment });
    // After a swipe, Ionic removes the page without calling this service.
    this.host.onRemoved = (page) => {
      if (!this.stack().includes(page)) return;
      this.stack.update((stack) => stack.filter((one) => one !== page));
      this.returnResult(page);
    };
    if (canSwipe) this.handleBackSwipes(element);
  }

  /** Waits for the pending navigation steps. */
  waitForSteps(): Promise<unknown> {
    return Promise.allSettled([this.steps.last, this.steps.opening?.opened]);
  }

  /** Whether a page is sending a form, or a page above the tabs has input. Signing out would lose the text. */
  holdsInput(): boolean {
    const above = [...this.stack().slice(1), ...this.overlays()];
    return !!this.front()?.sending() || above.some((page) => page.sending() !== '' || page.hasInput());
  }

  isShown(page: Page): boolean {
    return page.layer === 'modal' || page.layer === 'popover' ? this.overlays().at(-1) === page : this.top() === page;
  }

  isOpen(page: Page): boolean {
    return page.layer === 'tab' || this.stack().includes(page) || this.overlays().includes(page);
  }

  find(name: string): Page | undefined {
    return [...this.stack(), ...this.overlays()].findLast((page) => page.name === name);
  }

  async push<K extends PageName>(name: K, params?: ParamsOf<K>): Promise<void> {
    await this.show(name, params);
  }

  /**
   * Opens a page and returns its result, or undefined if the page couldn't be opened. Never resolves if the calling
   * page is closed first.
   */
  async open<K extends PageName>(name: K, params?: ParamsOf<K>): Promise<ResultOf<K> | undefined> {
    const page = await this.show(name, params);
    return page && this.resultOf<ResultOf<K>>(page, this.page);
  }

  has(name: string): name is PageName {
    return Object.hasOwn(this.entries, name);
  }

  /** Opens a page whose name the compiler can't check. Returns false if the app has no such page. */
  async pushNamed(name: string, params: Params = {}, relation = this.relation()): Promise<boolean> {
    if (!this.has(name)) {
      console.debug('page not available:', name, params);
      return false;
    }
    await this.show(name, params, relation);
    return true;
  }

  /** Inserts a page below the top page of the stack, so that going back leads to it. */
  async insertNamed(name: string, params: Params = {}): Promise<void> {
    const relation = this.relation();
    await this.inTurn(async () => {
      const page = this.has(name) && (await this.createPage(name, params, 'stack', toOwnRelation(relation)));
      if (!page) return;
      const index = this.stack().length - 1;
      this.stack.update((stack) => stack.toSpliced(index, 0, page));
      await this.navElement?.insert(index, page as never);
    });
  }

  async setRoot<K extends PageName>(name: K, params?: ParamsOf<K>): Promise<void> {
    await this.inTurn(async () => {
      const page = await this.createPage(name, params, 'stack');
      if (!page) return;
      await this.dismissOverlays();
      this.stack().forEach((closed) => this.resultCallbacks.delete(closed));
      await this.display(page, [page], (element) => element.setRoot(page as never));
    });
  }

  /** Pushes a page, then removes the page that injected this instance. */
  async replace<K extends PageName>(name: K, params?: ParamsOf<K>): Promise<void> {
    if ((await this.show(name, params)) && this.page) await this.remove(this.page);
  }

  async popTo(page: Page): Promise<void> {
    await this.inTurn(async () => {
      const index = this.stack().indexOf(page);
      if (index < 0 || index === this.stack().length - 1) return;
      const closed = this.stack().slice(index + 1);
      this.stack.update((stack) => stack.slice(0, index + 1));
      closed.forEach((one) => this.returnResult(one));
      await this.navElement?.popTo(index);
    });
  }

  /** Closes all pages in the stack but the first, which is `TabsPage` while a user is signed in. */
  async popToRoot(): Promise<void> {
    const [root] = this.stack();
    if (root) await this.popTo(root);
  }

  /** Removes a page from any position in the stack, unless it is the only one. */
  async remove(page: Page): Promise<void> {
    await this.inTurn(async () => {
      const index = this.stack().indexOf(page);
      if (index < 0 || this.stack().length === 1) return;
      this.stack.update((stack) => stack.filter((one) => one !== page));
      this.returnResult(page);
      await this.navElement?.removeIndex(index, 1);
    });
  }

  close(page: Page): Promise<void> {
    return this.overlays().includes(page) ? this.dismiss(page) : this.remove(page);
  }

  /**
   * Goes back from the page in front, unless the user decides to stay. Returns false if there is no page to go back to.
   */
  async back(by: LeaveBy): Promise<boolean> {
    const page = this.front();
    if (!page || page.layer === 'tab' || (page.layer === 'stack' && this.stack().length === 1)) return false;
    // During a request, asks whether to leave anyway. Otherwise, asks the page's own question, if any.
    if (await (page.sending() ? this.confirmLeaving(page) : page.mayLeave(by))) await page.goBack(by);
    return true;
  }

  /**
   * Asks whether to leave in spite of a request. If the state of the request changes first, closes the question and
   * returns false.
   */
  private async confirmLeaving(page: Page): Promise<boolean> {
    const sending = page.sending();
    const watch = effect(
      () => {
        if (page.sending() !== sending) void closeDialogs();
      },
      { injector: this.environment },
    );
    const confirmed = await this.util.ask({ message: `${sending}，确定离开？`, cancel: '取消' });
    watch.destroy();
    return confirmed && page.sending() === sending;
  }

  /** Opens a modal page and resolves with its result once it is closed. */
  async modal<K extends PageName>(
    name: K,
    params?: ParamsOf<K>,
    options: ModalOptions = {},
  ): Promise<ResultOf<K> | undefined> {
    const page = await this.showModal(name, params, options);
    return page && this.resultOf<ResultOf<K>>(page);
  }

  async popover<K extends PageName>(name: K, params?: ParamsOf<K>, event?: Event): Promise<ResultOf<K> | undefined> {
    const page = await this.openOverlay(name, params, 'popover', this.page?.relation, async (component) => {
      const [{ popoverController }, { defineCustomElement }] = await Promise.all([
        import('../dialogs/dialog-controllers'),
        import('@ionic/core/components/ion-popover.js'),
      ]);
      defineCustomElement();
      return popoverController.create({ component, event, delegate: this.host } as never);
    });
    return page && this.resultOf<ResultOf<K>>(page);
  }

  /** Loads the page of a tab. `TabsPage` displays it. */
  tabPage(name: PageName): Promise<Page | undefined> {
    return this.createPage(name, {}, 'tab');
  }

  loaderOf(name: string): Loader | undefined {
    return this.has(name) ? this.entryOf(name).page : undefined;
  }

  private entryOf(name: PageName): { page: Loader; preset?: Params } {
    const entry = this.entries[name]!;
    return typeof entry === 'function' ? { page: entry } : entry;
  }

  /** Returns the relation for new pages. */
  private relation(): Relation | null {
    return (this.page?.relation ?? this.profile.currentRet)();
  }

  private show(name: PageName, params: Params = {}, relation = this.relation()): Promise<Page | undefined> {
    const own = toOwnRelation(relation);
    // The open modal page would hide a new page in the stack, so the new page becomes a modal page, too.
    if (this.overlays().length) return this.showModal(name, params, {}, own);
    return this.openOnce(name, () =>
      this.inTurn(async () => {
        const page = await this.createPage(name, params, 'stack', own);
        // `PageHost` renders the whole page synchronously, so Ionic needn't wait for the page's elements.
        const move = (element: HTMLIonNavElement) => element.push(page as never, undefined, { deepWait: false });
        return page && this.display(page, [...this.stack(), page], move);
      }),
    );
  }

  /** Calls `open`, unless a page with this name is already being opened, even with other parameters. */
  private async openOnce<T>(name: PageName, open: () => Promise<T>): Promise<T | undefined> {
    const { steps } = this;
    if (steps.opening?.name === name) return undefined;
    const opened = open();
    const opening = (steps.opening = { name, opened });
    try {
      return await opened;
    } finally {
      if (steps.opening === opening) steps.opening = undefined;
    }
  }

  /** Sets the new stack and calls `move` to display `page`. If the page can't be rendered, restores the old stack. */
  private async display(
    page: Page,
    stack: Page[],
    move: (element: HTMLIonNavElement) => Promise<boolean>,
  ): Promise<Page | undefined> {
    const before = this.stack();
    this.stack.set(stack);
    try {
      if (this.navElement) await move(this.navElement);
      return page;
    } catch (error) {
      console.error(error);
      this.stack.set(before);
      this.util.presentToast(NOT_OPENED);
      return undefined;
    }
  }

  private showModal(
    name: PageName,
    params?: Params,
    options: ModalOptions = {},
    relation = this.page?.relation,
  ): Promise<Page | undefined> {
    return this.openOverlay(name, params, 'modal', relation, async (component) => {
      const [{ modalController }, { defineCustomElement }] = await Promise.all([
        import('../dialogs/dialog-controllers'),
        import('@ionic/core/components/ion-modal.js'),
      ]);
      defineCustomElement();
      return modalController.create({ ...options, component, delegate: this.host } as never);
    });
  }

  private async openOverlay(
    name: PageName,
    params: Params | undefined,
    layer: 'modal' | 'popover',
    relation: OwnRelation | undefined,
    create: (page: Page) => Promise<HTMLIonModalElement | HTMLIonPopoverElement>,
  ): Promise<Page | undefined> {
    return this.openOnce(name, async () => {
      const page = await this.createPage(name, params, layer, relation);
      if (!page) return undefined;
      const element = await create(page);
      const cleanUp = () => {
        this.overlayElements.delete(page);
        this.overlays.update((pages) => pages.filter((one) => one !== page));
        this.returnResult(page);
      };
      this.overlays.update((pages) => [...pages, page]);
      this.overlayElements.set(page, element);
      void element.onWillDismiss().then(cleanUp);
      try {
        await element.present();
        return page;
      } catch (error) {
        console.error(error);
        cleanUp();
        this.util.presentToast(NOT_OPENED);
        return undefined;
      }
    });
  }

  private async dismiss(page: Page): Promise<void> {
    await this.overlayElements.get(page)?.dismiss();
  }

  private async dismissOverlays(): Promise<void> {
    const temporary = [...this.overlayElements.values()].filter(({ classList }) => !classList.contains(LASTING));
    await Promise.all([...temporary.map((element) => element.dismiss()), closeDialogs()]);
  }

  private async createPage(
    name: PageName,
    params: Params = {},
    layer: Layer,
    relation?: OwnRelation,
  ): Promise<Page | undefined> {
    const { page, preset } = this.entryOf(name);
    try {
      return new Page(this.rootInstance, name, { ...preset, ...params }, layer, await page(), relation);
    } catch (error) {
      console.debug('page not loaded:', name, error);
      this.util.presentToast(NOT_OPENED);
      return undefined;
    }
  }

  /** Runs navigation steps one by one, so that a quick second tap can't overtake a page that is still loading. */
  private inTurn<T>(step: () => Promise<T>): Promise<T> {
    const turn = this.steps.last.then(step);
    this.steps.last = turn.catch(() => undefined);
    return turn;
  }

  private resultOf<R>(page: Page, opener?: Page): Promise<R | undefined> {
    return new Promise((resolve) => {
      if (!this.isOpen(page)) resolve(page.result as R);
      else this.resultCallbacks.set(page, { opener, resolve: resolve as (result: unknown) => void });
    });
  }

  /** Returns the result of a closed page once its requests have ended, unless the `opener` is closed, too. */
  private returnResult(page: Page): void {
    const callback = this.resultCallbacks.get(page);
    this.resultCallbacks.delete(page);
    if (!callback) return;
    const { opener, resolve } = callback;
    const watch = effect(
      () => {
        if (page.sending()) return;
        watch.destroy();
        if (!opener || untracked(() => this.isOpen(opener))) resolve(page.result);
      },
      { injector: this.environment },
    );
  }

  /** Handles back swipes on pages with `interceptsBack`, where Ionic's own gesture is off. */
  private handleBackSwipes(element: HTMLElement): void {
    let from: Touch | undefined;
    element.addEventListener('touchstart', (event) => (from = event.touches[0]), { passive: true });
    element.addEventListener('touchend', (event) => {
      const to = event.changedTouches[0];
      const swiped = from && to && from.clientX < 40 && to.clientX - from.clientX > 80;
      if (swiped && this.front()?.interceptsBack()) void this.back('swipe');
    });
  }
}

/** Returns a new page's own copy of `relation`, or undefined if the user has no school yet. */
function toOwnRelation(relation: Relation | null): OwnRelation | undefined {
  return relation ? signal<Relation | null>(relation) : undefined;
}
