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
import { idle } from '../../core/device/idle';
import { TEXT_SCALE } from '../../core/device/text-size';
import { RowOf } from '../../directives/row-of.directive';
import { LoadStateComponent } from '../page/load-state.component';
import type { PagedList } from './paged-list';
import { RowStretches } from './row-stretches.component';
import { RowWindow } from './row-window.component';

defineContent();
defineRefresher();
defineRefresherContent();

/** More rows are loaded when the end of the list is less than this many pixels below the screen. */
const PRELOAD_DISTANCE = 600;
/** Height that `.count` covers at the bottom of the list, in pixels. */
const COUNT_HEIGHT = 30;

/**
 * The content of a list page: `<ion-content list><ng-template [rowOf]="list" let-row>…</ng-template></ion-content>`.
 * Other content is shown above the rows. Only rows near the screen are in the document. Set `rowHeight` if all rows
 * have the same height: fewer rows are then rendered.
 */
@Component({
  selector: 'ion-content[list]',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [LoadStateComponent, RowStretches, RowWindow],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  template: `
    @if (hasRefresher()) {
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
    @if (showsCount() && list().total()) {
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
    /* If the retry button changed this height, the list would scroll by itself and repeat the failed request. */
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
  /** Whether to show how many of all rows the user has seen. Needs `rowHeight`. */
  readonly showsCount = input(false, { transform: booleanAttribute });
  protected readonly row = contentChild.required<RowOf<T, PagedList<T>>>(RowOf);
  protected readonly list = computed(() => this.row().rowOf());
  /** In pixels. */
  private readonly view = signal({ scrolled: 0, visible: 0 });
  protected readonly seen = computed(() => {
    const { scrolled, visible } = this.view();
    return rowsSeen(scrolled, visible, this.rowHeight() * TEXT_SCALE, this.list().total());
  });
  /** Whether scrolling may repeat a failed request, once for each scroll gesture. */
  private mayRetry = false;
  private readonly host = inject<ElementRef<HTMLIonContentElement>>(ElementRef).nativeElement;

  /** The refresher is rendered later, so that the page appears sooner. */
  protected readonly hasRefresher = signal(false);

  constructor() {
    void idle(500).then(() => this.hasRefresher.set(true));
    // With listeners in the template, Angular would check all rows on every event.
    this.host.addEventListener('ionScrollStart', () => (this.mayRetry = !!this.list().message()));
    this.host.addEventListener('ionScroll', () => void this.checkPosition());
    effect(() => {
      if (this.list().restarts()) void this.host.scrollToTop();
    });
    effect(() => {
      // If the loaded rows don't fill the screen, the user can't scroll to load more.
      if (this.list().rows().length) requestAnimationFrame(() => void this.checkPosition());
    });
    // While another page covers this one, the list has no size. The position is checked again when the list reappears.
    const resized = new ResizeObserver(() => void this.checkPosition());
    resized.observe(this.host);
    inject(DestroyRef).onDestroy(() => resized.disconnect());
  }

  protected async refresh(event: Event): Promise<void> {
    await this.list().reload();
    await (event.target as HTMLIonRefresherElement).complete();
  }

  private async checkPosition(): Promise<void> {
    const scroller = await this.host.getScrollElement();
    this.view.set({ scrolled: scroller.scrollTop, visible: Math.max(0, scroller.clientHeight - COUNT_HEIGHT) });
    // Removing all rows also causes a scroll event, which must load nothing.
    if (!this.list().rows().length) return;
    if ((this.list().message() && !this.mayRetry) || this.list().loading() || !scroller.clientHeight) return;
    if (scroller.scrollHeight - scroller.scrollTop - scroller.clientHeight >= PRELOAD_DISTANCE) return;
    this.mayRetry = false;
    await this.list().next();
  }
}

export function rowsSeen(scrolled: number, visible: number, rowHeight: number, total: number): number {
  return Math.min(Math.round((Math.max(0, scrolled) + visible) / rowHeight), total);
}
