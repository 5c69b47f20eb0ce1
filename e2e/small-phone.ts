import type { Page } from '@playwright/test';

interface Box {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

/** The visible area of an element's content. */
interface Place {
  /** Includes what becomes visible by scrolling. */
  reach: Box;
  now: Box;
  /** The element that scrolls the content. */
  scroller: Element | undefined;
}

interface Line {
  text: Text;
  ink: Box;
  place: Place;
}

/** The height of Android's bar with three buttons. It covers the bottom of the web view. */
export const BAR = 48;

/**
 * Simulates a small phone from the next start of the app on, with Android's bar of three buttons and with text at 130%.
 * As in Android's web view, this enlarges fonts and line heights, but no other lengths.
 */
export async function makeSmall(page: Page): Promise<void> {
  await page.setViewportSize({ width: 320, height: 640 });
  const screen = await page.context().newCDPSession(page);
  await screen.send('Emulation.setSafeAreaInsetsOverride', { insets: { bottom: BAR } });
  await page.addInitScript(() => {
    const style = new CSSStyleSheet();
    style.replaceSync('body { -webkit-text-size-adjust: 130% !important }');
    document.adoptedStyleSheets.push(style);
  });
}

/** Runs in the browser. Defines `illegible`, which returns the texts and controls of a page or dialog that are cut off. */
export function prepareReading(barHeight: number): void {
  const pen = document.createElement('canvas').getContext('2d')!;
  pen.font = `100px ${getComputedStyle(document.body).fontFamily}`;
  const { fontBoundingBoxAscent: above, fontBoundingBoxDescent: below } = pen.measureText('国');
  /** Where visible letters begin and end, as shares of the height of their box. */
  const top = (above - pen.measureText('国').actualBoundingBoxAscent) / (above + below);
  const bottom = (above + pen.measureText('g').actualBoundingBoxDescent) / (above + below);

  const EVERYWHERE: Box = { left: -Infinity, right: Infinity, top: -Infinity, bottom: Infinity };
  const common = (a: Box, b: Box): Box => ({
    left: Math.max(a.left, b.left),
    right: Math.min(a.right, b.right),
    top: Math.max(a.top, b.top),
    bottom: Math.min(a.bottom, b.bottom),
  });
  const meet = (a: Box, b: Box) => {
    const { left, right, top, bottom } = common(a, b);
    return right - left > 1 && bottom - top > 1;
  };

  /** Returns the parent of an element, also across shadow roots. */
  const outside = (part: Element) => part.assignedSlot ?? part.parentElement ?? (part.getRootNode() as ShadowRoot).host;
  const isInline = (part: Element) => /^(inline|contents)$/.test(getComputedStyle(part).display);

  const illegible = (layer: Element): string[] => {
    const problems = new Map<string, string>();
    /** Adds a problem, but only once for all rows of a list. */
    const tell = (problem: string, part: Element) => {
      const kind = `${problem} ${part.localName} ${part.className}`;
      if (!problems.has(kind)) problems.set(kind, `${problem}: ${part.outerHTML}`);
    };

    const screen: Box = { left: 0, right: innerWidth, top: 0, bottom: innerHeight };
    const places = new Map<Element, Place>();
    const placeOf = (part: Element): Place => {
      const known = places.get(part);
      if (known) return known;
      const { position, overflowX, overflowY } = getComputedStyle(part);
      let holder = position === 'fixed' ? layer : outside(part);
      while (position === 'absolute' && holder !== layer && getComputedStyle(holder).position === 'static')
        holder = outside(holder);
      const place = part === layer ? { reach: screen, now: screen, scroller: undefined } : { ...placeOf(holder) };
      if (!isInline(part)) {
        const { clientLeft, clientTop, clientWidth, clientHeight, scrollLeft, scrollTop, scrollWidth, scrollHeight } =
          part;
        const box = part.getBoundingClientRect();
        const [left, top] = [box.left + clientLeft, box.top + clientTop];
        const seen = {
          ...EVERYWHERE,
          ...(overflowX !== 'visible' && { left, right: left + clientWidth }),
          ...(overflowY !== 'visible' && { top, bottom: top + clientHeight }),
        };
        place.reach = common(place.reach, seen);
        place.now = common(place.now, seen);
        const rolls = /auto|scroll/.test(overflowY) && scrollHeight > clientHeight;
        // A row may scroll sideways, but a page that scrolls up and down may not.
        const swiped = !rolls && /auto|scroll/.test(overflowX) && scrollWidth > clientWidth;
        if (rolls || swiped) place.scroller = part;
        if (rolls) Object.assign(place.reach, { top: top - scrollTop, bottom: top - scrollTop + scrollHeight });
        if (swiped) Object.assign(place.reach, { left: left - scrollLeft, right: left - scrollLeft + scrollWidth });
      }
      places.set(part, place);
      return place;
    };

    const lines: Line[] = [];
    const range = document.createRange();
    const texts = document.createTreeWalker(layer, NodeFilter.SHOW_TEXT);
    while (texts.nextNode()) {
      const text = texts.currentNode as Text;
      const part = text.parentElement!;
      if (!text.data.trim() || !part.checkVisibility({ opacityProperty: true, visibilityProperty: true })) continue;
      // Skips texts that are only for screen readers, and the count that floats above a list.
      if (getComputedStyle(part).clipPath !== 'none' || part.matches('[list] > .count')) continue;
      const place = placeOf(part);
      let block = part;
      while (isInline(block)) block = outside(block) as HTMLElement;
      const { display, overflowX, paddingRight, textOverflow } = getComputedStyle(block);
      const shortened = textOverflow === 'ellipsis' && overflowX !== 'visible' && !/flex|grid/.test(display);
      const end = shortened ? block.getBoundingClientRect().right - parseFloat(paddingRight) : Infinity;
      range.selectNodeContents(text);
      for (const box of range.getClientRects()) {
        const ink = {
          left: box.left,
          right: Math.min(box.right, end),
          top: box.top + top * box.height,
          bottom: box.top + bottom * box.height,
        };
        const { reach, scroller } = place;
        const isLeftOut = ink.bottom <= reach.top + 1 || ink.top >= reach.bottom - 1;
        // An element may hide whole lines of a text, but the edge of the screen may not.
        if (isLeftOut && (scroller || meet(ink, screen))) continue;
        if (isLeftOut || ink.top < reach.top - 0.5 || ink.bottom > reach.bottom + 0.5) tell('sliced letters', part);
        if (ink.left < reach.left - 1 || ink.right > reach.right + 1) tell('a text cut off at the side', part);
        lines.push({ text, ink: common(ink, reach), place });
      }
    }
    lines.forEach((one, index) => {
      for (const other of lines.slice(index + 1)) {
        if (other.text === one.text) continue;
        const together = one.place.scroller === other.place.scroller;
        const [a, b] = together
          ? [one.ink, other.ink]
          : [common(one.ink, one.place.now), common(other.ink, other.place.now)];
        if (meet(a, b)) tell('a text over another', other.text.parentElement!);
      }
    });

    for (const field of layer.querySelectorAll<HTMLInputElement>('input[placeholder]')) {
      const { font, paddingLeft, paddingRight, textOverflow } = getComputedStyle(field);
      pen.font = font;
      const room = field.clientWidth - parseFloat(paddingLeft) - parseFloat(paddingRight);
      if (textOverflow !== 'ellipsis' && pen.measureText(field.placeholder).width > room + 1)
        tell('a text cut off at the side', field);
    }
    const contents = [...layer.querySelectorAll('ion-content')].map((one) =>
      one.shadowRoot!.querySelector('[part=scroll]')!,
    );
    for (const part of [layer, ...contents]) {
      if (part.scrollWidth > part.clientWidth) tell(`wider than the screen, ${part.scrollWidth} px`, part);
    }

    // This check comes last, because it scrolls to the end, where lists load more rows.
    for (const [part, { scroller }] of places) if (part === scroller) part.scrollTop = part.scrollHeight;
    places.clear();
    const bar = { ...screen, top: innerHeight - barHeight };
    const parts = layer.querySelectorAll('button, a, input, textarea, iframe, video, [list] > .count');
    for (const shown of new Set([...lines.map(({ text }) => text), ...parts])) {
      const part = shown instanceof Text ? shown.parentElement! : shown;
      range.selectNode(shown);
      if ([...range.getClientRects()].some((box) => meet(common(box, placeOf(part).now), bar)))
        tell('under the navigation bar', part);
    }
    return [...problems.values()];
  };
  Object.assign(window, { illegible });
}
