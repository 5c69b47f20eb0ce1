import { DestroyRef, computed, effect, inject, signal, untracked, type Type } from '@angular/core';
import type { OwnRelation } from '../profile.service';
import type { NavService } from './nav.service';

/** How the user asks to leave a page. */
export type LeaveBy = 'header' | 'key' | 'swipe';

/** Where a page lies: in the stack, above it, or below it as a tab. */
export type Layer = 'stack' | 'modal' | 'popover' | 'tab';
export type Params = Record<string, unknown>;

/** What a page is asked to be left with between the tap on its button and the request. */
export const NOT_SENT = '内容还没有提交';

/** One opened page, as it knows itself: `readonly page = inject<Page<Result>>(Page)`. */
export class Page<Result = unknown> {
  /** On top of the stack, or in the selected tab. Dialogs above don't count. */
  readonly shown = computed(() => this.nav.isShown(this));
  /** Not left yet. */
  readonly open = computed(() => this.nav.isOpen(this));
  private readonly guard = signal<((by: LeaveBy) => boolean | Promise<boolean>) | undefined>(undefined);
  /** What is on its way from here, in a word: from the tap that sends it until it has arrived. */
  readonly sending = signal('');
  private readonly detour = signal<((by: LeaveBy) => Promise<unknown> | undefined) | undefined>(undefined);
  readonly guarded = computed(() => !!this.guard() || !!this.detour() || this.sending() !== '');
  /** How often a notification has asked for this page while it was in front. */
  readonly asked = signal(0);
  /** Asked to close: what it has sent is not sent again. */
  readonly leaving = signal(false);
  /** Whether anything entered now would be lost: a request is on its way, or the page is about to close. */
  readonly held = computed(() => this.leaving() || !['', NOT_SENT].includes(this.sending()));
  result?: Result;
  /** Uploads and the like. */
  readonly beforeSending = new Set<() => Promise<boolean>>();
  private asking = false;

  constructor(
    private readonly nav: NavService,
    readonly name: string,
    readonly params: Params,
    readonly layer: Layer,
    readonly type: Type<unknown>,
    /**
     * The school that the page acts in, and as whom: the one that was current when it was opened, or that it has
     * switched to itself since, by a row, a code or a choice. It can count on this:
     * - `ProfileService` tells and switches this one there, for the page, its parts and its services alike.
     * - What it sends or reads goes to this school, at whatever moment and whatever page is in front by then.
     * - Whenever it comes to the front its school is the current one again, for the whole app.
     *
     * So it is with every service that is `providedIn: 'any'`: each page has its own. One in 'root' is shared, and works
     * in the school of the page in front, in the role that the user has there on the tabs. A modal page acts for its
     * opener, and switches the school for both. Tabs, and pages from before the user had a school, have none of their own:
     * they act in the current one.
     */
    readonly relation?: OwnRelation,
  ) {}

  /** Sets what the opener gets once this page is left, however that happens. */
  give(result: Result): void {
    this.result = result;
  }

  close(result: Result | undefined = this.result): Promise<void> {
    this.result = result;
    this.leaving.set(true);
    return this.nav.close(this);
  }

  /**
   * Closes this page after the user has read its last message, also from under another: it has done its work, nothing
   * is sent from it again, and nobody should come back to it.
   */
  closeSoon(result: Result | undefined = this.result, delay = 1000): void {
    if (this.leaving()) return;
    this.result = result;
    this.leaving.set(true);
    setTimeout(() => void this.nav.close(this), delay);
  }

  /**
   * Waits for files on their way. What the form lacks besides is told before, so that nobody waits only to hear that,
   * and looked for again afterwards, as the form can be changed meanwhile.
   */
  async readyToSend(lacks?: () => string | undefined, warn?: (lack: string) => unknown): Promise<boolean> {
    const complete = () => {
      const lack = lacks?.();
      if (lack) warn?.(lack);
      return !lack;
    };
    // Twice: a file that was just taken must be known before it can be waited for.
    for (const over of [complete, ...this.beforeSending, ...this.beforeSending, complete]) {
      if (!(await over()) || !this.open()) return false;
    }
    return true;
  }

  /** Every way back asks first; only true lets the user leave. Without a question the page is free again. */
  askBeforeLeaving(question?: (by: LeaveBy) => boolean | Promise<boolean>): void {
    this.guard.set(question);
  }

  /** Where the way back leads, if not to the page below; where it answers nothing, it leads there all the same. */
  leadBack(detour?: (by: LeaveBy) => Promise<unknown> | undefined): void {
    this.detour.set(detour);
  }

  /** Goes the way back, once nothing holds the user any more. */
  async goBack(by: LeaveBy): Promise<void> {
    await (this.detour()?.(by) ?? this.nav.close(this));
  }

  async mayLeave(by: LeaveBy): Promise<boolean> {
    const question = this.guard();
    // What the page was for has arrived.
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

/** Runs each time the page comes to the front: at first, and on every return from a page above it. */
export function whenShown(run: () => void): void {
  const page = inject(Page);
  effect(() => {
    if (page.shown()) untracked(run);
  });
}

/** Runs each time a notification is tapped that would open this page, while it is in front already. */
export function whenAsked(run: () => void): void {
  const { asked } = inject(Page);
  effect(() => {
    if (asked()) untracked(run);
  });
}

/** Whatever the page sends through an action waits for this, and stays when it answers false. */
export function beforeSending(over: () => Promise<boolean>): void {
  const page = inject(Page, { optional: true });
  page?.beforeSending.add(over);
  inject(DestroyRef).onDestroy(() => page?.beforeSending.delete(over));
}
