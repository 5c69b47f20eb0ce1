/** Brings what still lacks something into sight, and marks it for a moment. */
export function pointAt(part: Element): void {
  part.scrollIntoView({ block: 'nearest' });
  // What is around it there is drawn only now, and moves it.
  setTimeout(() => {
    part.scrollIntoView({ block: 'center', behavior: 'smooth' });
    part.animate({ backgroundColor: ['var(--red-soft)', 'transparent'] }, 2000);
  }, 100);
}
