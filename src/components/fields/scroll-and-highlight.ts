/** Scrolls to an incomplete part of a form and highlights it for a moment. */
export function scrollAndHighlight(part: Element): void {
  part.scrollIntoView({ block: 'nearest' });
  // The first scroll renders more content, which moves the part.
  setTimeout(() => {
    part.scrollIntoView({ block: 'center', behavior: 'smooth' });
    part.animate({ backgroundColor: ['var(--red-soft)', 'transparent'] }, 2000);
  }, 100);
}
