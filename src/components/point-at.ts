/** Brings what still lacks something into sight, and marks it for a moment. */
export function pointAt(part: Element): void {
  part.scrollIntoView({ block: 'center', behavior: 'smooth' });
  part.animate({ backgroundColor: ['var(--red-soft)', 'transparent'] }, 2000);
}
