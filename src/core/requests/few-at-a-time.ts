/** Browsers send six requests to a server at once. This leaves two of them for other requests. */
const AT_ONCE = 4;

/**
 * Calls `ask` for each item, a few at a time, and returns the answers in the order of the items. If all requests
 * started at once, they would delay other requests, and the last ones would time out before they are sent. Stops as
 * soon as `wanted` returns false.
 */
export async function fewAtATime<T, R>(
  all: readonly T[],
  ask: (one: T) => Promise<R>,
  { atOnce = AT_ONCE, wanted = () => true }: { atOnce?: number; wanted?: () => boolean } = {},
): Promise<R[]> {
  const answers: R[] = [];
  const waiting = all.entries();
  async function work(): Promise<void> {
    for (const [place, one] of waiting) {
      if (!wanted()) return;
      answers[place] = await ask(one);
    }
  }
  await Promise.all(Array.from({ length: atOnce }, work));
  return answers;
}
