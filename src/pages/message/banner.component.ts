/*
 * Shows pictures side by side in a strip that snaps to one picture at a time, and opens a
 * picture's link on a tap. The scroll position is the source of truth: swipes and the timer both
 * move the strip, its scroll events update `current`, and the dots follow. The timer runs only
 * while the page is shown, there are at least two pictures and the user hasn't asked for reduced
 * motion.
 */
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  effect,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { OTHER_APPS } from '../../core/device/other-apps';
import { Page } from '../../core/navigation/page';
import { webUrl } from '../../core/texts/texts';
import type { BannerItem } from './message.service';

/** Shown if there are no pictures, or if one fails to load. */
export const DEFAULT_PICTURE = 'assets/imgs/banner.svg';

/** Pictures that scroll by automatically while the page is `shown`. */
@Component({
  selector: 'app-banner',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <div #strip class="strip" (scroll)="scrolled()">
      @for (item of items(); track $index) {
        <button [attr.aria-label]="'活动 ' + ($index + 1)" (click)="linkTo(item.actionLink)">
          <img #picture [src]="item.url" alt="" (error)="picture.src = defaultPicture" />
        </button>
      }
    </div>
    @if (items().length > 1) {
      <div class="dots" aria-hidden="true">
        @for (item of items(); track $index) {
          <i [class.on]="$index === current()"></i>
        }
      </div>
    }
  `,
  styles: `
    :host {
      position: relative;
      display: block;
      aspect-ratio: 3;
      border-radius: var(--round);
      background: var(--blue-soft);
      overflow: hidden;
    }
    .strip {
      display: flex;
      height: 100%;
      overflow-x: auto;
      scroll-snap-type: x mandatory;
      scrollbar-width: none;
    }
    button {
      flex: 0 0 100%;
      padding: 0;
      border-radius: 0;
      scroll-snap-align: start;
    }
    img {
      display: block;
      width: 100%;
      height: 100%;
      object-fit: cover;
    }
    .dots {
      position: absolute;
      inset: auto 0 8px;
      display: flex;
      justify-content: center;
      gap: 6px;
    }
    i {
      width: 6px;
      height: 6px;
      border-radius: 3px;
      background: var(--surface);
      opacity: 0.55;
    }
    i.on {
      width: 16px;
      opacity: 1;
    }
  `,
})
export class Banner {
  readonly items = input.required<BannerItem[]>();
  protected readonly defaultPicture = DEFAULT_PICTURE;
  /**
   * Index of the picture in view, derived from the scroll position. Change it by scrolling the
   * strip; setting it alone would move only the dots.
   */
  protected readonly current = signal(0);
  private readonly strip = viewChild.required<ElementRef<HTMLElement>>('strip');
  private readonly otherApps = inject(OTHER_APPS);

  private readonly page = inject(Page);

  constructor() {
    // Read once, so a change of this system setting takes effect when the component is next
    // created.
    const reducedMotion = matchMedia('(prefers-reduced-motion: reduce)').matches;
    // Runs again when the page is shown or hidden or `items` changes. The cleanup stops the old
    // timer before each new run and on destruction; without it, timers would pile up and the strip
    // would advance several times per interval.
    effect((onCleanup) => {
      if (reducedMotion || !this.page.shown() || this.items().length < 2) return;
      const timer = setInterval(() => this.advance(), 3000);
      onCleanup(() => clearInterval(timer));
    });
  }

  protected scrolled(): void {
    // Reading the layout would delay a page that is opening above this one.
    if (!this.page.shown()) return;
    const { scrollLeft, clientWidth } = this.strip().nativeElement;
    // Rounds to the nearest picture: at a width of 360, an offset of 500 gives 1.39 and so index
    // 1. A strip without layout has width 0, and dividing by that would give NaN.
    if (clientWidth) this.current.set(Math.round(scrollLeft / clientWidth));
  }

  protected async linkTo(link?: string): Promise<void> {
    // A link that `webUrl` rejects makes the tap do nothing. The other-apps module is requested
    // only once there is something to open.
    if (webUrl(link)) await (await this.otherApps()).open(link!);
  }

  private advance(): void {
    // Takes the position from the layout first, so that the next picture follows the one the user
    // has swiped to.
    this.scrolled();
    const strip = this.strip().nativeElement;
    // Wraps around: with three pictures, index 2 is followed by 0. `items` can't be empty here,
    // because the timer needs at least two.
    const next = (this.current() + 1) % this.items().length;
    strip.scrollTo({ left: next * strip.clientWidth, behavior: 'smooth' });
  }
}
