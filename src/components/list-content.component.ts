import {
  CUSTOM_ELEMENTS_SCHEMA,
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  booleanAttribute,
  computed,
  contentChild,
  effect,
  inject,
  input,
  signal,
} from '@angular/core';
import { defineCustomElement as defineContent } from '@ionic/core/components/ion-content.js';
import { defineCustomElement as defineRefresher } from '@ionic/core/components/ion-refresher.js';
import { defineCustomElement as defineRefresherContent } from '@ionic/core/components/ion-refresher-content.js';
import { idle } from '../core/device/idle';
import { TEXT_SIZE } from '../core/device/text-size';
import { RowOf } from '../directives/row-of.directive';
import { LoadStateComponent } from './load-state.component';
import type { PagedList } from './paged-list';
import { RowStretches } from './row-stretches.component';
import { RowWindow } from './row-window.component';

defineContent();
defineRefresher();
defineRefresherContent();

/** How near the end of the rows the next page is asked for. */
const AHEAD = 600;
/** What the row count covers at the foot of the list. */
const COUNT_HEIGHT = 30;

/**
 * The content of a list page, with pull-to-refresh, further pages on scrolling, the empty text and the end line:
 * `<ion-content list><ng-template [rowOf]="list" let-row>…</ng-template></ion-content>`. Anything else inside stands
 * above the rows. Only the rows near the screen are in the document; with `rowHeight` that takes the least.
 */
@Component({
  selector: 'ion-content[list]',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LoadStateComponent, RowStretches, RowWindow],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  template: `
    @if (drawn()) {
      <ion-refresher slot="fixed" (ionRefresh)="refresh($event)">
        <ion-refresher-content pulling-text="下拉刷新" />
      </ion-refresher>
    }
    <ng-content />
    @if (!list().rows().length) {
      <app-load-state [of]="list()" [empty]="empty()" />
    } @else if (rowHeight()) {
      <app-row-window [rows]="list().rows()" [height]="rowHeight()" [template]="row().template" />
    } @else {
      <app-row-stretches [rows]="list().rows()" [height]="72" [template]="row().template" />
    }
    @if (counted() && list().total()) {
      <p class="count" slot="fixed">{{ seen() }}/{{ list().total() }}</p>
    }
    @if (list().rows().length) {
      <div class="end">
        @if (list().complete()) {
          {{ end() }}
        } @else if (list().message() && !list().loading()) {
          <button class="second" (click)="list().next()">加载失败，点此重试</button>
        } @else {
          加载中...
        }
      </div>
    }
  `,
  styles: `
    /* Keeps its height when its text changes: rows that move would count as scrolling, and ask for a lost page again. */
    .end {
      display: grid;
      place-items: center;
      min-height: calc(var(--touch) + 2 * var(--gap));
      padding: 0 var(--edge);
      color: var(--text-soft);
      font-size: var(--small);
    }
    .second {
      font-size: var(--normal);
    }
    .count {
      right: 0;
      bottom: calc(8px + var(--padding-bottom, 0px));
      left: 0;
      width: fit-content;
      margin: auto;
      padding: 2px 12px;
      border-radius: 12px;
      background: var(--text);
      color: var(--surface);
      font-size: var(--small);
      opacity: 0.85;
      pointer-events: none;
    }
  `,
  host: { '[scrollEvents]': 'true' },
})
export class ListContent<T> {
  readonly empty = input('信息是空的哦~');
  readonly end = input('我是有底线的');
  readonly rowHeight = input(0);
  /** Shows how many of all rows the user has seen; the rows need their height for it. */
  readonly counted = input(false, { transform: booleanAttribute });
  protected readonly row = contentChild.required<RowOf<T, PagedList<T>>>(RowOf);
  protected readonly list = computed(() => this.row().rowOf());
  /** What the screen shows of the rows, in pixels from the top. */
  private readonly view = signal({ scrolled: 0, visible: 0 });
  /** The last row on the screen. */
  protected readonly seen = computed(() => {
    const { scrolled, visible } = this.view();
    return rowsSeen(scrolled, visible, this.rowHeight() * TEXT_SIZE, this.list().total());
  });
  /** A page that got lost is asked for again with the next movement of the finger, once. */
  private retries = false;
  private readonly host = inject<ElementRef<HTMLIonContentElement>>(ElementRef).nativeElement;

  /** The rows can be pulled down once the page is seen: it needn't wait for what that takes. */
  protected readonly drawn = signal(false);

  constructor() {
    void idle(500).then(() => this.drawn.set(true));
    // As listeners of the template, they would have every row checked anew each time.
    this.host.addEventListener('ionScrollStart', () => (this.retries = !!this.list().message()));
    this.host.addEventListener('ionScroll', () => void this.more());
    effect(() => {
      if (this.list().begun()) void this.host.scrollToTop();
    });
    effect(() => {
      // A first page that doesn't fill the screen can't be scrolled.
      if (this.list().rows().length) requestAnimationFrame(() => void this.more());
    });
    // Rows that arrive under another page are measured when that has gone.
    const resized = new ResizeObserver(() => void this.more());
    resized.observe(this.host);
    inject(DestroyRef).onDestroy(() => resized.disconnect());
  }

  protected async refresh(event: Event): Promise<void> {
    await this.list().reload();
    await (event.target as HTMLIonRefresherElement).complete();
  }

  private async more(): Promise<void> {
    const scroller = await this.host.getScrollElement();
    this.view.set({ scrolled: scroller.scrollTop, visible: Math.max(0, scroller.clientHeight - COUNT_HEIGHT) });
    // Without rows there is a button to load them; rows that have just gone make the content scroll by itself.
    if (!this.list().rows().length) return;
    if ((this.list().message() && !this.retries) || this.list().loading() || !scroller.clientHeight) return;
    if (scroller.scrollHeight - scroller.scrollTop - scroller.clientHeight >= AHEAD) return;
    this.retries = false;
    await this.list().next();
  }
}

/** How many of all rows a user has seen who sees `visible` pixels of them now; half a row counts. */
export function rowsSeen(scrolled: number, visible: number, rowHeight: number, total: number): number {
  return Math.min(Math.round((Math.max(0, scrolled) + visible) / rowHeight), total);
}
