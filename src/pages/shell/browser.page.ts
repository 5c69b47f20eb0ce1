/*
 * Shows a web page in an iframe and lets it influence this page's title and what going back does.
 * The frame appears only if `webUrl` accepts the link; otherwise a notice takes its place.
 * Messages from the frame arrive in `messageListener`, which can turn going back into a step
 * through the frame's own history. Once that history is used up, `popstate` fires on this window
 * and `closeAtHistoryStart` closes the page.
 */
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  computed,
  inject,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { DomSanitizer } from '@angular/platform-browser';
import { PageHeader } from '../../components/page/page-header.component';
import { Page } from '../../core/navigation/page';
import { webUrl } from '../../core/texts/texts';
import { getRefeshTime } from '../../core/texts/times';

export interface BrowserLink {
  title: string;
  link: string;
}

/** Shows a web page in a frame, such as a help page or a web app. */
@Component({
  selector: 'app-browser-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [PageHeader],
  host: { '(window:message)': 'messageListener($event)', '(window:popstate)': 'closeAtHistoryStart()' },
  template: `
    <ion-header [heading]="title()" />
    @if (url(); as url) {
      <main>
        @if (!isLoaded()) {
          <div class="progress" role="progressbar" aria-label="加载中"></div>
        }
        <iframe
          #frame
          name="iframeBrowser"
          sandbox="allow-scripts allow-forms allow-popups allow-pointer-lock allow-top-navigation allow-same-origin"
          [title]="title()"
          [src]="url"
          (load)="isLoaded.set(true)"
        ></iframe>
      </main>
    } @else {
      <p class="empty">该页面无法打开</p>
    }
  `,
  styles: `
    :host {
      padding-bottom: env(safe-area-inset-bottom);
      background: var(--surface);
    }
    main {
      position: relative;
      flex: 1;
    }
    iframe {
      display: block;
      width: 100%;
      height: 100%;
      border: 0;
    }
    /* The progress is unknown, so the bar stops at 90%. */
    .progress {
      position: absolute;
      height: 3px;
      background: var(--blue);
      animation: progress 0.8s ease-out forwards;
    }
    @keyframes progress {
      from {
        width: 0;
      }
      to {
        width: 90%;
      }
    }
  `,
})
export class BrowserPage {
  readonly browser = input<BrowserLink>();

  private readonly page = inject(Page);
  private readonly sanitizer = inject(DomSanitizer);
  private readonly frame = viewChild<ElementRef<HTMLIFrameElement>>('frame');
  private readonly address = computed(() => webUrl(this.browser()?.link));
  /**
   * Messages can overwrite the title, which lasts until another `browser` value comes in.
   */
  protected readonly title = linkedSignal(() => this.browser()?.title ?? '加载中');
  protected readonly url = computed(() => {
    const { link = '' } = this.browser() ?? {};
    // Angular rejects a plain string as an iframe's source, so the link must be wrapped. The
    // computed value keeps one wrapper per link; a new one at each check would set the source
    // again.
    return this.address() && this.sanitizer.bypassSecurityTrustResourceUrl(getRefeshTime(link));
  });
  protected readonly isLoaded = signal(false);

  constructor() {
    // With this extra history entry, going back from the first web page in the frame fires `popstate` here.
    history.pushState(null, '');
  }

  /** The web page can send a title, and whether going back closes this page (`isClose`). */
  protected messageListener({ source, origin, data }: MessageEvent): void {
    // Accepts only messages from this frame's window with the origin of the original link. If the
    // frame moves on to another origin, its messages are ignored.
    if (!source || source !== this.frame()?.nativeElement.contentWindow || origin !== this.address()?.origin) return;
    // `Object` turns null and undefined into an empty object, which keeps the destructuring from
    // throwing.
    const { title, isClose } = Object(data);
    if (typeof title !== 'string' && typeof isClose !== 'boolean') return;
    this.title.set(typeof title === 'string' ? title : '');
    // Only `isClose: true` lets going back close this page. A message with just a title sends it
    // through the frame's history.
    this.page.askBeforeLeaving(isClose === true ? undefined : () => this.goBackInside());
  }

  private goBackInside(): boolean {
    // The frame shares the window's history, so this steps back inside the frame first. Returning
    // false keeps this page open meanwhile.
    history.back();
    return false;
  }

  /** Closes this page when the web page has no history entries left. */
  protected closeAtHistoryStart(): void {
    // The listener is on the window, so it also hears `popstate` while this page isn't shown, and
    // must not close it then.
    if (this.page.shown()) void this.page.close();
  }
}
