import { DestroyRef, computed, effect, inject, signal, untracked, type Type } from '@angular/core';
import type { OwnRelation } from '../profile.service';
import type { NavService } from './nav.service';

/** How the user goes back: with the button in the page's header, the phone's back key or a swipe. */
export type LeaveBy = 'header' | 'key' | 'swipe';

export type Layer = 'stack' | 'modal' | 'popover' | 'tab';
export type Params = Record<string, unknown>;

/** The value of `Page.sending` while a request waits, for example for uploads. */
export const NOT_SENT = '内容还没有提交';

/**
 * An opened page. Its component injects it with `readonly page = inject<Page<Result>>(Page)`. `Result` is the type of
 * the page's result.
 */
export class Page<Result = unknown> {
  /**
   * Whether this is the top page of the stack, or the topmost modal page or popover. If `TabsPage` is the top page, the
   * value is true for the selected tab instead. The top page stays `shown` even if modal pages or popovers cover it.
   */
  readonly shown = computed(() => this.nav.isShown(this));
  readonly isOpen = computed(() => this.nav.isOpen(this));
  private readonly leaveQuestion = signal<((by: LeaveBy) => boolean | Promise<boolean>) | undefined>(undefined);
  /**
   * The state of the page's request, such as "提交中" or `NOT_SENT`, or "" without a request. Shown if the user wants to
   * leave.
   */
  readonly sending = signal('');
  /** Whether the user has entered anything on this page, other than a search text, a date or a month. */
  readonly hasInput = signal(false);
  private readonly backHandler = signal<((by: LeaveBy) => Promise<unknown> | undefined) | undefined>(undefined);
  /** Whether going back can do more than close the page. If so, Ionic's back swipe is off. */
  readonly interceptsBack = computed(() => !!this.leaveQuestion() || !!this.backHandler() || this.sending() !== '');
  /** The number of taps on notifications whose content the page already showed. */
  readonly notificationTaps = signal(0);
  /** Whether the page is about to close. Its buttons then send nothing. */
  readonly leaving = signal(false);
  /** Whether new input would be lost, because a request is running or the page is about to close. */
  readonly inputBlocked = computed(() => this.leaving() || !['', NOT_SENT].includes(this.sending()));
  result?: Result;
  /** Steps that run before a request, such as finishing uploads. If one returns false, nothing is sent. */
  readonly stepsBeforeSending = new Set<() => Promise<boolean>>();
  private asking = false;

  constructor(
    private readonly nav: NavService,
    readonly name: string,
    readonly params: Params,
    readonly layer: Layer,
    readonly type: Type<unknown>,
    /**
     * The relation in which the page acts. By default, it starts as the relation of the opener. The page can switch it,
     * for example after a scan.
     * - In the page, its components and its `providedIn: 'any'` services, `ProfileService.currentRet` is this relation
     *   instead of the selected one. Their requests go to this school, even if another page is in front.
     * - Services in 'root' act in the selected relation.
     * - Pages opened with `modal` or `popover` share the relation of their opener.
     * - Undefined for tabs, for pages opened with `setRoot`, and before the user has a school. These pages act in the
     *   selected relation.
     */
    readonly relation?: OwnRelation,
  ) {}

  /** Sets the result that this page returns when it closes, even if the user only goes back. */
  setResult(result: Result): void {
    this.result = result;
  }

  close(result: Result | undefined = this.result): Promise<void> {
    this.result = result;
    this.leaving.set(true);
    return this.nav.close(this);
  }

  /** Closes this page after `delay` milliseconds, so that the user can read a last message. */
  closeSoon(result: Result | undefined = this.result, delay = 1000): void {
    if (this.leaving()) return;
    this.result = result;
    this.leaving.set(true);
    setTimeout(() => void this.nav.close(this), delay);
  }

  /**
   * Runs the steps before a request. Returns false if the request must not be sent. `validate` runs first, so that
   * users don't wait in vain, and again at the end, because the form can change during an upload.
   */
  async readyToSend(validate?: () => string | undefined, warn?: (problem: string) => unknown): Promise<boolean> {
    const isValid = () => {
      const problem = validate?.();
      if (problem) warn?.(problem);
      return !problem;
    };
    // Runs the steps twice, because the first round can start uploads for which the second must wait.
    for (const step of [isValid, ...this.stepsBeforeSending, ...this.stepsBeforeSending, isValid]) {
      if (!(await step()) || !this.isOpen()) return false;
    }
    return true;
  }

  /**
   * Sets the question for users who go back, or removes it if `question` is undefined. If `question` returns false, the
   * page stays open. During a request, the app asks its own question instead.
   */
  askBeforeLeaving(question?: (by: LeaveBy) => boolean | Promise<boolean>): void {
    this.leaveQuestion.set(question);
  }

  /** Sets what happens when the user goes back. If `handler` returns undefined, the page closes. */
  handleBack(handler?: (by: LeaveBy) => Promise<unknown> | undefined): void {
    this.backHandler.set(handler);
  }

  /** Goes back without asking. */
  async goBack(by: LeaveBy): Promise<void> {
    await (this.backHandler()?.(by) ?? this.nav.close(this));
  }

  async mayLeave(by: LeaveBy): Promise<boolean> {
    const question = this.leaveQuestion();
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

/**
 * Calls `run` whenever `Page.shown` becomes true: when the page opens, and when the user returns to it from another
 * page or tab.
 */
export function whenShown(run: () => void): void {
  const page = inject(Page);
  effect(() => {
    if (page.shown()) untracked(run);
  });
}

/** Calls `run` when the user taps a notification whose content the page already shows. */
export function whenNotificationTapped(run: () => void): void {
  const { notificationTaps } = inject(Page);
  effect(() => {
    if (notificationTaps()) untracked(run);
  });
}

/**
 * Adds a step that runs before the page's requests, such as finishing uploads. If it returns false, nothing is sent.
 */
export function beforeSending(step: () => Promise<boolean>): void {
  const page = inject(Page, { optional: true });
  page?.stepsBeforeSending.add(step);
  inject(DestroyRef).onDestroy(() => page?.stepsBeforeSending.delete(step));
}
