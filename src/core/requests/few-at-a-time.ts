/** Browsers send six requests to a server at once: some of these stay free for whatever else is asked. */
const AT_ONCE = 4;

/**
 * Asks about each, a few at a time, and gives back the answers in their order: all at once they would hold up whatever
 * else is asked, and the last would run out of time before their turn. Once the answers aren't `wanted` any more, the
 * rest isn't asked for.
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
