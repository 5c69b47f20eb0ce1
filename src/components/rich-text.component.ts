import { ChangeDetectionStrategy, Component, computed, input } from '@angular/core';

/** A text with markup that somebody wrote on a computer, cleaned so that it can only be read. */
@Component({
  selector: 'app-rich-text',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<div [innerHTML]="content()"></div>`,
  styles: `
    :host {
      display: block;
      overflow-wrap: anywhere;
      overflow-x: auto;
    }
    :host ::ng-deep img {
      max-width: 100%;
      border-radius: 8px;
    }
    :host ::ng-deep p + p {
      margin-top: 8px;
    }
  `,
})
export class RichText {
  readonly html = input<string | null>();
  protected readonly content = computed(() => assembleHTML(this.html() ?? ''));
}

/** Angular takes out what is unsafe; here go the links, which would replace the app, and the sizes of pictures. */
function assembleHTML(html: string): string {
  const page = new DOMParser().parseFromString(html, 'text/html');
  for (const link of page.querySelectorAll('[href]')) link.removeAttribute('href');
  for (const picture of page.querySelectorAll('img')) {
    const upright = page.createElement('img');
    upright.alt = picture.alt;
    const source = picture.getAttribute('src') ?? '';
    // the storage turns a photo as it was taken
    upright.src = /^https?:/i.test(source) ? `${source.split('?')[0]}?x-oss-process=image/auto-orient,1` : source;
    picture.replaceWith(upright);
  }
  const texts = page.createTreeWalker(page.body, NodeFilter.SHOW_TEXT);
  while (texts.nextNode()) keepBlanks(texts.currentNode as Text);
  return page.body.innerHTML;
}

/** People set their texts with blanks. Those between two paragraphs are only the layout of the source. */
function keepBlanks(text: Text): void {
  if (text.data.trim() || !text.data.includes('\n')) {
    text.data = text.data.replace(/[ \t\r\n]{2,}/g, (blanks) => ' '.padStart(blanks.length, '\u00a0'));
  }
}
