import { DestroyRef, computed, effect, inject, signal, untracked, type Type } from '@angular/core';
import type { OwnRelation } from '../profile.service';
import type { NavService } from './nav.service';

/** How the user goes back: with the button in the page's header, the phone's back key or a swipe. */
export type LeaveBy = 'header' | 'key' | 'swipe';

export type Layer = 'stack' | 'modal' | 'popover' | 'tab';
export type Params = Record<string, unknown>;

/** The value of `Page.sending` between the tap on a button and the start of its request, for example during uploads. */
export const NOT_SENT = '内容还没有提交';

/**
 * An opened page. The page's component injects this object with `readonly page = inject<Page<Result>>(Page)`. `Result`
 * is the type of the value that the page returns when it closes.
 */
export class Page<Result = unknown> {
  /**
   * Whether this is the top page of the stack, or the topmost modal page or popover. While `TabsPage` is at the top,
   * its selected tab counts instead. Modal pages and popovers don't change the value for tabs and pages in the stack.
   */
  readonly shown = computed(() => this.nav.isShown(this));
  readonly isOpen = computed(() => this.nav.isOpen(this));
  private readonly leaveQuestion = signal<((by: LeaveBy) => boolean | Promise<boolean>) | undefined>(undefined);
  /**
   * The state of a running or waiting request, such as "提交中" or `NOT_SENT`, for the question whether to leave.
   * Otherwise empty.
   */
  readonly sending = signal('');
  private readonly backHandler = signal<((by: LeaveBy) => Promise<unknown> | undefined) | undefined>(undefined);
  /** Whether going back can ask a question or lead elsewhere. Ionic's own back swipe is then off. */
  readonly interceptsBack = computed(() => !!this.leaveQuestion() || !!this.backHandler() || this.sending() !== '');
  /** The number of taps on notifications about the content of this page while it was in front. */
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
     * The relation in which the page acts. By default, it starts as the relation of the page that opened this one, or
     * else as the selected relation. The page can switch it, for example after a scan.
     * - The page, its components and its `providedIn: 'any'` services inject a `ProfileService` whose `currentRet` is
     *   this relation. Their requests always go to this school, even if another page is in front.
     * - Services in 'root' act in the selected relation, which follows the school of the page in front.
     * - Pages opened with `modal` or `popover` share the relation of the page that opened them.
     * - Tabs, pages opened with `setRoot`, and pages opened before the user had a school have no relation of their own.
     *   They act in the selected relation.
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

  /**
   * Closes this page after `delay` milliseconds, so that the user can read its last message. Until then, its buttons
   * send nothing.
   */
  closeSoon(result: Result | undefined = this.result, delay = 1000): void {
    if (this.leaving()) return;
    this.result = result;
    this.leaving.set(true);
    setTimeout(() => void this.nav.close(this), delay);
  }

  /**
   * Runs the steps before a request, such as finishing uploads. Returns false if the request can't be sent: `validate`
   * has found a problem, a step has failed or the page was closed. `validate` runs before the steps, so that users
   * don't wait in vain, and again after them, because the form can change during an upload.
   */
  async readyToSend(validate?: () => string | undefined, warn?: (problem: string) => unknown): Promise<boolean> {
    const isValid = () => {
      const problem = validate?.();
      if (problem) warn?.(problem);
      return !problem;
    };
    // Runs the steps twice: a photo that was just taken starts its upload in the first round, and the second round
    // waits for that upload.
    for (const step of [isValid, ...this.stepsBeforeSending, ...this.stepsBeforeSending, isValid]) {
      if (!(await step()) || !this.isOpen()) return false;
    }
    return true;
  }

  /**
   * Sets the question that is asked when the user goes back, unless a request is running or waiting. If `question`
   * returns false, the page stays open. Without an argument, removes the question.
   */
  askBeforeLeaving(question?: (by: LeaveBy) => boolean | Promise<boolean>): void {
    this.leaveQuestion.set(question);
  }

  /**
   * Sets a function that runs instead of closing the page when the user goes back. If it returns undefined, the page
   * closes.
   */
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

/** Calls `run` when the page opens, and whenever the user returns to it from another page or tab. */
export function whenShown(run: () => void): void {
  const page = inject(Page);
  effect(() => {
    if (page.shown()) untracked(run);
  });
}

/** Calls `run` when the user taps a notification about the content of this page while it is in front. */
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
