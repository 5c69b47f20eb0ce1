/** Brings what still lacks something into sight, and marks it for a moment. */
export function pointAt(part: Element): void {
  const far = Math.abs(part.getBoundingClientRect().top) > 2 * innerHeight;
  if (far) part.scrollIntoView({ block: 'center' });
  // What is around it there is drawn only now, and moves it.
  setTimeout(
    () => {
      part.scrollIntoView({ block: 'center', behavior: 'smooth' });
      part.animate({ backgroundColor: ['var(--red-soft)', 'transparent'] }, 2000);
    },
    far ? 100 : 0,
  );
}
