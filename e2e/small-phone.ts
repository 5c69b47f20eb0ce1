import type { Page } from '@playwright/test';

interface Box {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

interface VisibleArea {
  /** The area that can be seen without scrolling. */
  visible: Box;
  /** The area that can be seen, also by scrolling. */
  reachable: Box;
  scroller: Element | undefined;
}

interface Line {
  text: Text;
  box: Box;
  area: VisibleArea;
}

/** The height of Android's bar with three buttons. It covers the bottom of the web view. */
export const BAR_HEIGHT = 48;

/**
 * Simulates a small phone with Android's bar of three buttons and text at 130%: fonts and line heights grow, other
 * lengths don't. The text grows only at the next start of the app.
 */
export async function simulateSmallPhone(page: Page): Promise<void> {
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

  const parentOf = (element: Element) =>
    element.assignedSlot ?? element.parentElement ?? (element.getRootNode() as ShadowRoot).host;
  const isInline = (element: Element) => /^(inline|contents)$/.test(getComputedStyle(element).display);

  const cutOffParts = (layer: Element): string[] => {
    const problems = new Map<string, string>();
    /** Adds a problem, but only once for all rows of a list. */
    const addProblem = (problem: string, element: Element) => {
      const kind = `${problem} ${element.localName} ${element.className}`;
      if (!problems.has(kind)) problems.set(kind, `${problem}: ${element.outerHTML}`);
    };

    const screen: Box = { left: 0, right: innerWidth, top: 0, bottom: innerHeight };
    const areas = new Map<Element, VisibleArea>();
    const areaOf = (element: Element): VisibleArea => {
      const known = areas.get(element);
      if (known) return known;
      const { position, overflowX, overflowY } = getComputedStyle(element);
      let holder = position === 'fixed' ? layer : parentOf(element);
      while (position === 'absolute' && holder !== layer && getComputedStyle(holder).position === 'static')
        holder = parentOf(holder);
      const area =
        element === layer ? { reachable: screen, visible: screen, scroller: undefined } : { ...areaOf(holder) };
      if (!isInline(element)) {
        const { clientLeft, clientTop, clientWidth, clientHeight, scrollLeft, scrollTop, scrollWidth, scrollHeight } =
          element;
        const box = element.getBoundingClientRect();
        const left = box.left + clientLeft;
        const top = box.top + clientTop;
        const clip = {
          ...UNLIMITED,
          ...(overflowX !== 'visible' && { left, right: left + clientWidth }),
          ...(overflowY !== 'visible' && { top, bottom: top + clientHeight }),
        };
        area.reachable = intersection(area.reachable, clip);
        area.visible = intersection(area.visible, clip);
        const scrollsDown = /auto|scroll/.test(overflowY) && scrollHeight > clientHeight;
        // Content that scrolls down must not also scroll sideways.
        const scrollsSideways = !scrollsDown && /auto|scroll/.test(overflowX) && scrollWidth > clientWidth;
        if (scrollsDown || scrollsSideways) area.scroller = element;
        if (scrollsDown)
          Object.assign(area.reachable, { top: top - scrollTop, bottom: top - scrollTop + scrollHeight });
        if (scrollsSideways)
          Object.assign(area.reachable, { left: left - scrollLeft, right: left - scrollLeft + scrollWidth });
      }
      areas.set(element, area);
      return area;
    };

    const lines: Line[] = [];
    const range = document.createRange();
    const texts = document.createTreeWalker(layer, NodeFilter.SHOW_TEXT);
    while (texts.nextNode()) {
      const text = texts.currentNode as Text;
      const element = text.parentElement!;
      if (!text.data.trim() || !element.checkVisibility({ opacityProperty: true, visibilityProperty: true })) continue;
      // Skips texts for screen readers, and the count that floats over a list.
      if (getComputedStyle(element).clipPath !== 'none' || element.matches('[list] > .count')) continue;
      const area = areaOf(element);
      let block = element;
      while (isInline(block)) block = parentOf(block) as HTMLElement;
      const { display, overflowX, paddingRight, textOverflow } = getComputedStyle(block);
      const hasEllipsis = textOverflow === 'ellipsis' && overflowX !== 'visible' && !/flex|grid/.test(display);
      const end = hasEllipsis ? block.getBoundingClientRect().right - parseFloat(paddingRight) : Infinity;
      range.selectNodeContents(text);
      for (const box of range.getClientRects()) {
        const ink = {
          left: box.left,
          right: Math.min(box.right, end),
          top: box.top + top * box.height,
          bottom: box.top + bottom * box.height,
        };
        const { reachable, scroller } = area;
        const isWholeLineHidden = ink.bottom <= reachable.top + 1 || ink.top >= reachable.bottom - 1;
        // A line may be hidden completely, such as the end of a shortened text. This is a problem only if the line is
        // outside the screen and nothing around it scrolls.
        if (isWholeLineHidden && (scroller || overlap(ink, screen))) continue;
        if (isWholeLineHidden || ink.top < reachable.top - 0.5 || ink.bottom > reachable.bottom + 0.5)
          addProblem('sliced letters', element);
        if (ink.left < reachable.left - 1 || ink.right > reachable.right + 1)
          addProblem('a text cut off at the side', element);
        lines.push({ text, box: intersection(ink, reachable), area });
      }
    }
    lines.forEach((one, index) => {
      for (const other of lines.slice(index + 1)) {
        if (other.text === one.text) continue;
        const scrollTogether = one.area.scroller === other.area.scroller;
        const [a, b] = scrollTogether
          ? [one.box, other.box]
          : [intersection(one.box, one.area.visible), intersection(other.box, other.area.visible)];
        if (overlap(a, b)) addProblem('a text over another', other.text.parentElement!);
      }
    });

    for (const field of layer.querySelectorAll<HTMLInputElement>('input[placeholder]')) {
      const { font, paddingLeft, paddingRight, textOverflow } = getComputedStyle(field);
      canvas.font = font;
      const width = field.clientWidth - parseFloat(paddingLeft) - parseFloat(paddingRight);
      if (textOverflow !== 'ellipsis' && canvas.measureText(field.placeholder).width > width + 1)
        addProblem('a text cut off at the side', field);
    }
    const contents = [...layer.querySelectorAll('ion-content')].map((one) =>
      one.shadowRoot!.querySelector('[part=scroll]')!,
    );
    for (const element of [layer, ...contents]) {
      if (element.scrollWidth > element.clientWidth)
        addProblem(`wider than the screen, ${element.scrollWidth} px`, element);
    }

    // This check comes last, because it scrolls to the end, where lists load more rows.
    for (const [element, { scroller }] of areas) if (element === scroller) element.scrollTop = element.scrollHeight;
    areas.clear();
    const bar = { ...screen, top: innerHeight - barHeight };
    const controls = layer.querySelectorAll('button, a, input, textarea, iframe, video, [list] > .count');
    for (const shown of new Set([...lines.map(({ text }) => text), ...controls])) {
      const element = shown instanceof Text ? shown.parentElement! : shown;
      range.selectNode(shown);
      if ([...range.getClientRects()].some((box) => overlap(intersection(box, areaOf(element).visible), bar)))
        addProblem('under the navigation bar', element);
    }
    return [...problems.values()];
  };
  Object.assign(window, { cutOffParts });
}
