/** Browsers open at most six connections to a server. Two of them stay free for other requests. */
const AT_ONCE = 4;

/**
 * Calls `ask` for each item and returns the answers in order. Sends only a few requests at a time, so that they don't
 * delay others or time out before the browser sends them. Stops once `wanted` returns false.
 */
export async function fewAtATime<T, R>(
  items: readonly T[],
  ask: (item: T) => Promise<R>,
  { atOnce = AT_ONCE, wanted = () => true }: { atOnce?: number; wanted?: () => boolean } = {},
): Promise<R[]> {
  const answers: R[] = [];
  const waiting = items.entries();
  async function work(): Promise<void> {
    for (const [index, item] of waiting) {
      if (!wanted()) return;
      answers[index] = await ask(item);
    }
  }
  await Promise.all(Array.from({ length: atOnce }, work));
  return answers;
}
