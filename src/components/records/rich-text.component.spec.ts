/*
 * Renders `RichText` with sample HTML and compares the markup that ends up in the page. The
 * results therefore cover both the component's own preparation and Angular's sanitizing of
 * `innerHTML`.
 */
import { TestBed } from '@angular/core/testing';
import { RichText } from './rich-text.component';

describe('an HTML text', () => {
  // Returns what is inside the template's wrapping `div`, as the browser serializes it.
  const shown = async (html: string, asWritten: boolean) => {
    const fixture = TestBed.createComponent(RichText);
    fixture.componentRef.setInput('html', html);
    fixture.componentRef.setInput('asWritten', asWritten);
    // The binding is filled only once change detection has run.
    await fixture.whenStable();
    return (fixture.nativeElement as HTMLElement).firstElementChild?.innerHTML;
  };

  // These cases run with `asWritten`. In the first, two spaces become a no-break space and a
  // normal one, while the single line break and the blank lines between paragraphs stay.
  it.each([
    [
      'keeps repeated spaces, but no classes',
      '<p  class="cut" title="a  b">一  二\n三</p>\n\n<p>四</p>',
      '<p title="a  b">一&nbsp; 二\n三</p>\n\n<p>四</p>',
    ],
    [
      'keeps the whitespace between table cells',
      '<table>  <tbody>  <tr>  <td>一</td></tr></tbody></table>',
      '<div class="table" tabindex="0"><table>  <tbody>  <tr>  <td>一</td></tr></tbody></table></div>',
    ],
    ['keeps the lines of `pre`', '<pre>一\n\n  二</pre>', '<pre>一\n\n  二</pre>'],
    [
      'with `asWritten` keeps external links and the size of pictures',
      '<a href="//a.cn/?b=1">一</a><a href="tel:119">二</a><img src="//a.cn/b.jpg?c=1" width="900">',
      '<a href="https://a.cn/?b=1">一</a><a href="tel:119">二</a><img src="https://a.cn/b.jpg?c=1" width="900">',
    ],
    [
      'keeps no scripts and no links into the app',
      '<a href="/b">一</a><a href="javascript:alert(1)">二</a><img src="x" onerror="alert(1)"><script>alert(1)</script>',
      '<a>一</a><a>二</a><img src="x">',
    ],
  ])('%s', async (_, html, expected) => expect(await shown(html, true)).toBe(expected));

  it('has no links and shows pictures upright by default', async () => {
    // The address keeps its part before "?", so `c=1` gives way to the rotation parameter, and
    // `width` is lost with the replaced element.
    const html = '<a href="https://a.cn">一</a><img src="https://a.cn/b.jpg?c=1" width="900">';
    expect(await shown(html, false)).toBe(
      '<a>一</a><img alt="" src="https://a.cn/b.jpg?x-oss-process=image/auto-orient,1">',
    );
  });
});
