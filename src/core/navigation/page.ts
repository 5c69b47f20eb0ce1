import { DestroyRef, computed, effect, inject, signal, untracked, type Type } from '@angular/core';
import type { OwnRelation } from '../profile.service';
import type { NavService } from './nav.service';

/** How the user goes back: with the button in the page's header, the phone's back key or a swipe. */
export type LeaveBy = 'header' | 'key' | 'swipe';

/** Where a page is displayed: in the stack, above it, or as a tab inside `TabsPage`. */
export type Layer = 'stack' | 'modal' | 'popover' | 'tab';
export type Params = Record<string, unknown>;

/** The value of `Page.sending` between the tap on a button and the start of its request, for example during uploads. */
export const NOT_SENT = '内容还没有提交';

/** An opened page. Its component injects it with `readonly page = inject<Page<Result>>(Page)`. */
export class Page<Result = unknown> {
  /**
   * Whether this is the top page of the stack, the selected tab or the topmost modal page. A page of the stack stays
   * shown below modal pages and dialogs.
   */
  readonly shown = computed(() => this.nav.isShown(this));
  readonly open = computed(() => this.nav.isOpen(this));
  private readonly guard = signal<((by: LeaveBy) => boolean | Promise<boolean>) | undefined>(undefined);
  /** Text about the running request, such as "提交中", for the question when the user goes back. Otherwise empty. */
  readonly sending = signal('');
  private readonly backHandler = signal<((by: LeaveBy) => Promise<unknown> | undefined) | undefined>(undefined);
  /** Whether going back can do more than close the page, so that Ionic's own back swipe must be off. */
  readonly guarded = computed(() => !!this.guard() || !!this.backHandler() || this.sending() !== '');
  /** How many tapped notifications led to this page while it was the front page already. */
  readonly notifications = signal(0);
  /** Whether the page is about to close. Its buttons send nothing any more. */
  readonly leaving = signal(false);
  /** Whether input would be lost, because a request is running or the page is about to close. */
  readonly inputBlocked = computed(() => this.leaving() || !['', NOT_SENT].includes(this.sending()));
  result?: Result;
  /** Steps that run before a request, such as finishing uploads. If one returns false, nothing is sent. */
  readonly beforeSending = new Set<() => Promise<boolean>>();
  private asking = false;

  constructor(
    private readonly nav: NavService,
    readonly name: string,
    readonly params: Params,
    readonly layer: Layer,
    readonly type: Type<unknown>,
    /**
     * The school in which the page acts, and the user's role there. At first this is the school that was selected when
     * the page was opened. The page can switch it, for example after a scan.
     * - The page, its components and its `providedIn: 'any'` services inject a `ProfileService` that reads and switches
     *   this school.
     * - Their requests always go to this school, whichever page is in front by then.
     * - While the page is in front, the whole app has this school selected.
     *
     * Services in 'root' exist only once. They act in the school of the front page, in the role that the user has on
     * the tabs. A modal page shares the relation of its opener. Tabs, and pages opened before the user had a school,
     * have no relation: they act in the selected school.
     */
    readonly relation?: OwnRelation,
  ) {}

  /** Sets the result that the opener gets once this page is closed, in whatever way. */
  setResult(result: Result): void {
    this.result = result;
  }

  close(result: Result | undefined = this.result): Promise<void> {
    this.result = result;
    this.leaving.set(true);
    return this.nav.close(this);
  }

  /**
   * Closes this page after the user has had time to read its last message, even if another page was opened above it.
   * Until then, its buttons send nothing.
   */
  closeSoon(result: Result | undefined = this.result, delay = 1000): void {
    if (this.leaving()) return;
    this.result = result;
    this.leaving.set(true);
    setTimeout(() => void this.nav.close(this), delay);
  }

  /**
   * Waits for pending uploads. Returns false if the request can't be sent: the form lacks something, an upload has
   * failed or the page was closed. The form is checked first, so that users don't wait in vain, and again afterwards,
   * because it can change meanwhile.
   */
  async readyToSend(validate?: () => string | undefined, warn?: (problem: string) => unknown): Promise<boolean> {
    const complete = () => {
      const problem = validate?.();
      if (problem) warn?.(problem);
      return !problem;
    };
    // Runs these steps twice: a photo that was just taken starts its upload in the first round, and the second waits
    // for it.
    for (const step of [complete, ...this.beforeSending, ...this.beforeSending, complete]) {
      if (!(await step()) || !this.open()) return false;
    }
    return true;
  }

  /**
   * Sets a question for every attempt to go back. The page closes only if the answer is true. Without an argument, the
   * page closes without a question again.
   */
  askBeforeLeaving(question?: (by: LeaveBy) => boolean | Promise<boolean>): void {
    this.guard.set(question);
  }

  /** Sets where going back leads instead of to the page below. If `handler` returns undefined, the page just closes. */
  handleBack(handler?: (by: LeaveBy) => Promise<unknown> | undefined): void {
    this.backHandler.set(handler);
  }

  /** Goes back without asking. */
  async goBack(by: LeaveBy): Promise<void> {
    await (this.backHandler()?.(by) ?? this.nav.close(this));
  }

  async mayLeave(by: LeaveBy): Promise<boolean> {
    const question = this.guard();
    // The page is about to close anyway.
    if (!question || this.leaving()) return true;
    if (this.asking) return false;
    this.asking = true;
    try {
      return await question(by);
    } finally {
      this.asking = false;
    }
  }
}

/** Calls `run` when the page opens, and on every return from a page above it. */
export function whenShown(run: () => void): void {
  const page = inject(Page);
  effect(() => {
    if (page.shown()) untracked(run);
  });
}

/** Calls `run` whenever a tapped notification leads to this page while it is the front page already. */
export function whenNotificationTapped(run: () => void): void {
  const { notifications } = inject(Page);
  effect(() => {
    if (notifications()) untracked(run);
  });
}

/** Adds a step before the page's requests, such as finishing uploads. If it returns false, nothing is sent. */
export function beforeSending(step: () => Promise<boolean>): void {
  const page = inject(Page, { optional: true });
  page?.beforeSending.add(step);
  inject(DestroyRef).onDestroy(() => page?.beforeSending.delete(step));
}
