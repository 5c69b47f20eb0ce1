import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  ViewEncapsulation,
  booleanAttribute,
  computed,
  inject,
  input,
} from '@angular/core';
import { OTHER_APPS } from '../../core/device/other-apps';
import { pauseWhenLeft } from '../media/pause-when-left';
import { PreviewService } from '../media/preview.service';

/** Other links would lead into the app. */
const EXTERNAL_LINK = /^\s*(https?:\/\/|tel:|mailto:)/i;
/** Browsers hide whitespace directly inside these elements. */
const LAYOUT_ELEMENTS = 'table, thead, tbody, tfoot, tr, ul, ol';

/** An HTML text from a service, such as a notice. Scripts and links are removed. `asWritten` keeps external links. */
@Component({
  selector: 'app-rich-text',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<div [innerHTML]="content()"></div>`,
  styles: `
    app-rich-text {
      display: block;
      overflow-wrap: anywhere;

      p + p {
        margin-top: 8px;
      }
      h1,
      h2,
      h3 {
        margin: 20px 0 8px;
        font-size: 17px;
        font-weight: 600;
      }
      ul,
      ol {
        margin: 8px 0;
        padding-inline-start: 1.6em;
      }
      li + li {
        margin-top: 6px;
      }
      pre {
        white-space: pre-wrap;
      }
      a {
        color: inherit;
      }
      a[href] {
        color: var(--blue);
      }
      img,
      video,
      audio {
        max-width: 100%;
        height: auto;
        border-radius: 8px;
      }
      /* A shadow shows that a wide table can be scrolled horizontally. */
      .table {
        margin: 12px 0;
        background:
          linear-gradient(to left, var(--surface) 24px, transparent) right / 48px 100% no-repeat local,
          linear-gradient(to left, rgb(0 0 0 / 25%), transparent) right / 14px 100% no-repeat;
        overflow-x: auto;
      }
      /* The columns don't shrink to the width of the screen. */
      table {
        width: max-content;
        min-width: 100%;
        border-collapse: collapse;
        font-size: 15px;
      }
      th,
      td {
        width: auto;
        max-width: 9em;
        padding: 6px 8px;
        border: 1px solid var(--line);
        text-align: start;
        vertical-align: top;
        white-space: normal;
      }
    }
  `,
  // Scoped styles don't apply to `innerHTML`.
  encapsulation: ViewEncapsulation.None,
  host: { '(click)': 'open($event)' },
})
export class RichText {
  readonly html = input<string | null>();
  /** Whether to keep external links and the original pictures. A tap on a picture then opens the preview. */
  readonly asWritten = input(false, { transform: booleanAttribute });

  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly otherApps = inject(OTHER_APPS);
  private readonly preview = inject(PreviewService);
  protected readonly content = computed(() => assembleHTML(this.html() ?? '', this.asWritten()));

  constructor() {
    const players = () => [...this.host.querySelectorAll<HTMLMediaElement>('audio, video')];
    pauseWhenLeft(() => players().find(({ paused }) => !paused));
  }

  protected async open(event: Event): Promise<void> {
    const tapped = event.target as Element;
    const link = tapped.closest<HTMLAnchorElement>('a[href]');
    if (link) {
      event.preventDefault();
      await (await this.otherApps()).open(link.href);
    } else if (this.asWritten() && tapped instanceof HTMLImageElement) {
      const pictures = [...this.host.querySelectorAll('img')];
      this.preview.show(
        pictures.map(({ src }) => src),
        pictures.indexOf(tapped),
      );
    }
  }
}

/** Prepares the HTML for display. Angular removes scripts and other unsafe parts later, when it sets `innerHTML`. */
function assembleHTML(html: string, asWritten: boolean): string {
  const page = new DOMParser().parseFromString(html, 'text/html');
  // URLs that begin with "//" would use the app's scheme, such as "capacitor".
  for (const name of ['href', 'src']) {
    for (const one of page.querySelectorAll(`[${name}^="//"]`))
      one.setAttribute(name, `https:${one.getAttribute(name)}`);
  }
  for (const link of page.querySelectorAll('[href]')) {
    if (!asWritten || !EXTERNAL_LINK.test(link.getAttribute('href') ?? '')) link.removeAttribute('href');
  }
  if (!asWritten) page.querySelectorAll('img').forEach(setUpright);
  // Classes in the text could match styles of the app.
  page.querySelectorAll('[class]').forEach((one) => one.removeAttribute('class'));
  for (const table of page.querySelectorAll('table')) {
    const frame = page.createElement('div');
    frame.className = 'table';
    // Makes the table scrollable with a keyboard.
    frame.tabIndex = 0;
    table.replaceWith(frame);
    frame.append(table);
  }
  const texts = page.createTreeWalker(page.body, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) keepBlanks(texts.currentNode as Text);
  return page.body.innerHTML;
}

/** Lets the storage rotate a photo upright. The size in the HTML is dropped, because it would no longer fit. */
function setUpright(picture: HTMLImageElement): void {
  const upright = picture.ownerDocument.createElement('img');
  upright.alt = picture.alt;
  const source = picture.getAttribute('src') ?? '';
  upright.src = /^https?:/i.test(source) ? `${source.split('?')[0]}?x-oss-process=image/auto-orient,1` : source;
  picture.replaceWith(upright);
}

/** Keeps repeated spaces, with which authors indent texts. The styles of `pre` keep them without this. */
function keepBlanks(text: Text): void {
  const isLayout = !text.data.trim() && (text.data.includes('\n') || text.parentElement?.matches(LAYOUT_ELEMENTS));
  if (!isLayout && !text.parentElement?.closest('pre'))
    text.data = text.data.replace(/[ \t\r\n]{2,}/g, (blanks) => ' '.padStart(blanks.length, '\u00a0'));
}
