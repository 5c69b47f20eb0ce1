import type { Page } from '@playwright/test';

interface Box {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

/** The area in which the content of an element is visible. */
interface Place {
  /** The area that can be seen without scrolling. */
  visible: Box;
  /** The area that can be seen by scrolling. */
  reachable: Box;
  /** The element that scrolls the content. */
  scroller: Element | undefined;
}

interface Line {
  text: Text;
  box: Box;
  place: Place;
}

/** The height of Android's bar with three buttons. It covers the bottom of the web view. */
export const BAR_HEIGHT = 48;

/**
 * Simulates a small phone with Android's bar of three buttons and with text at 130%. As in Android's web view, fonts
 * and line heights grow, but no other lengths. Takes effect with the next start of the app.
 */
export async function makeSmall(page: Page): Promise<void> {
  await page.setViewportSize({ width: 320, height: 640 });
  const screen = await page.context().newCDPSession(page);
  await screen.send('Emulation.setSafeAreaInsetsOverride', { insets: { bottom: BAR_HEIGHT } });
  await page.addInitScript(() => {
    const style = new CSSStyleSheet();
    style.replaceSync('body { -webkit-text-size-adjust: 130% !important }');
    document.adoptedStyleSheets.push(style);
  });
}

/** Runs in the browser. Defines `cutOffParts`, which lists the cut off or covered parts of a page or dialog. */
export function defineCutOffParts(barHeight: number): void {
  const canvas = document.createElement('canvas').getContext('2d')!;
  canvas.font = `100px ${getComputedStyle(document.body).fontFamily}`;
  const { fontBoundingBoxAscent: above, fontBoundingBoxDescent: below } = canvas.measureText('国');
  /** The upper edge of letters in a line, as a share of the line's height. */
  const top = (above - canvas.measureText('国').actualBoundingBoxAscent) / (above + below);
  /** The lower edge of letters in a line. */
  const bottom = (above + canvas.measureText('g').actualBoundingBoxDescent) / (above + below);

  const UNLIMITED: Box = { left: -Infinity, right: Infinity, top: -Infinity, bottom: Infinity };
  const intersection = (a: Box, b: Box): Box => ({
    left: Math.max(a.left, b.left),
    right: Math.min(a.right, b.right),
    top: Math.max(a.top, b.top),
    bottom: Math.min(a.bottom, b.bottom),
  });
  const overlap = (a: Box, b: Box) => {
    const { left, right, top, bottom } = intersection(a, b);
    return right - left > 1 && bottom - top > 1;
  };

  /** Returns the parent of an element, also across shadow roots. */
  const parentOf = (part: Element) =>
    part.assignedSlot ?? part.parentElement ?? (part.getRootNode() as ShadowRoot).host;
  const isInline = (part: Element) => /^(inline|contents)$/.test(getComputedStyle(part).display);

  const cutOffParts = (layer: Element): string[] => {
    const problems = new Map<string, string>();
    /** Adds a problem, but only once for all rows of a list. */
    const addProblem = (problem: string, part: Element) => {
      const kind = `${problem} ${part.localName} ${part.className}`;
      if (!problems.has(kind)) problems.set(kind, `${problem}: ${part.outerHTML}`);
    };

    const screen: Box = { left: 0, right: innerWidth, top: 0, bottom: innerHeight };
    const places = new Map<Element, Place>();
    const placeOf = (part: Element): Place => {
      const known = places.get(part);
      if (known) return known;
      const { position, overflowX, overflowY } = getComputedStyle(part);
      let holder = position === 'fixed' ? layer : parentOf(part);
      while (position === 'absolute' && holder !== layer && getComputedStyle(holder).position === 'static')
        holder = parentOf(holder);
      const place =
        part === layer ? { reachable: screen, visible: screen, scroller: undefined } : { ...placeOf(holder) };
      if (!isInline(part)) {
        const { clientLeft, clientTop, clientWidth, clientHeight, scrollLeft, scrollTop, scrollWidth, scrollHeight } =
          part;
        const box = part.getBoundingClientRect();
        const [left, top] = [box.left + clientLeft, box.top + clientTop];
        const seen = {
          ...UNLIMITED,
          ...(overflowX !== 'visible' && { left, right: left + clientWidth }),
          ...(overflowY !== 'visible' && { top, bottom: top + clientHeight }),
        };
        place.reachable = intersection(place.reachable, seen);
        place.visible = intersection(place.visible, seen);
        const scrollsDown = /auto|scroll/.test(overflowY) && scrollHeight > clientHeight;
        // Content that also scrolls up and down must fit the width.
        const scrollsSideways = !scrollsDown && /auto|scroll/.test(overflowX) && scrollWidth > clientWidth;
        if (scrollsDown || scrollsSideways) place.scroller = part;
        if (scrollsDown)
          Object.assign(place.reachable, { top: top - scrollTop, bottom: top - scrollTop + scrollHeight });
        if (scrollsSideways)
          Object.assign(place.reachable, { left: left - scrollLeft, right: left - scrollLeft + scrollWidth });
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
      while (isInline(block)) block = parentOf(block) as HTMLElement;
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
        const { reachable, scroller } = place;
        const isLeftOut = ink.bottom <= reachable.top + 1 || ink.top >= reachable.bottom - 1;
        // An element may hide whole lines of its text, but no line may lie outside the screen.
        if (isLeftOut && (scroller || overlap(ink, screen))) continue;
        if (isLeftOut || ink.top < reachable.top - 0.5 || ink.bottom > reachable.bottom + 0.5)
          addProblem('sliced letters', part);
        if (ink.left < reachable.left - 1 || ink.right > reachable.right + 1)
          addProblem('a text cut off at the side', part);
        lines.push({ text, box: intersection(ink, reachable), place });
      }
    }
    lines.forEach((one, index) => {
      for (const other of lines.slice(index + 1)) {
        if (other.text === one.text) continue;
        const together = one.place.scroller === other.place.scroller;
        const [a, b] = together
          ? [one.box, other.box]
          : [intersection(one.box, one.place.visible), intersection(other.box, other.place.visible)];
        if (overlap(a, b)) addProblem('a text over another', other.text.parentElement!);
      }
    });

    for (const field of layer.querySelectorAll<HTMLInputElement>('input[placeholder]')) {
      const { font, paddingLeft, paddingRight, textOverflow } = getComputedStyle(field);
      canvas.font = font;
      const room = field.clientWidth - parseFloat(paddingLeft) - parseFloat(paddingRight);
      if (textOverflow !== 'ellipsis' && canvas.measureText(field.placeholder).width > room + 1)
        addProblem('a text cut off at the side', field);
    }
    const contents = [...layer.querySelectorAll('ion-content')].map((one) =>
      one.shadowRoot!.querySelector('[part=scroll]')!,
    );
    for (const part of [layer, ...contents]) {
      if (part.scrollWidth > part.clientWidth) addProblem(`wider than the screen, ${part.scrollWidth} px`, part);
    }

    // This check comes last, because it scrolls to the end, where lists load more rows.
    for (const [part, { scroller }] of places) if (part === scroller) part.scrollTop = part.scrollHeight;
    places.clear();
    const bar = { ...screen, top: innerHeight - barHeight };
    const parts = layer.querySelectorAll('button, a, input, textarea, iframe, video, [list] > .count');
    for (const shown of new Set([...lines.map(({ text }) => text), ...parts])) {
      const part = shown instanceof Text ? shown.parentElement! : shown;
      range.selectNode(shown);
      if ([...range.getClientRects()].some((box) => overlap(intersection(box, placeOf(part).visible), bar)))
        addProblem('under the navigation bar', part);
    }
    return [...problems.values()];
  };
  Object.assign(window, { cutOffParts });
}
