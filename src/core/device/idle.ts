/** Lets more urgent work run first, for at most `timeout` milliseconds. */
export function idle(timeout?: number): Promise<void> {
  return new Promise((resolve) => {
    if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout });
    else setTimeout(resolve, Math.min(timeout ?? 100, 100));
  });
}
