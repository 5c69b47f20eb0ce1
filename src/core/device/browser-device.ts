/** Values given before or after somebody asks for them. */
class Handover<T> {
  private readonly values: T[] = [];
  private readonly takers = new Set<(value: T) => void>();

  give(value: T): void {
    const [taker] = this.takers;
    if (!taker) return void this.values.push(value);
    this.takers.delete(taker);
    taker(value);
  }

  /** What was given already, if anything. */
  held(): T | undefined {
    return this.values.shift();
  }

  /** Whoever gives up waiting leaves the next value to others. */
  next(signal?: AbortSignal): Promise<T> {
    return new Promise((resolve) => {
      if (this.values.length) return resolve(this.values.shift() as T);
      this.takers.add(resolve);
      signal?.addEventListener('abort', () => this.takers.delete(resolve));
    });
  }
}

export interface PickedFile {
  name: string;
  type: string;
  base64: string;
}

export const scans = new Handover<string | null>();
export const picks = new Handover<PickedFile[]>();
/** Pushes from before the app has started to listen. */
export const pushes: { kind: string; extra: unknown }[] = [];

/**
 * Drives the browser's stand-ins for a phone from outside: from a test, or from the console to try things out.
 * Push, pages and the back key are put in by whoever answers to them.
 */
export const browserDevice = {
  /** The next (or the open) scanner reads this text; null: closed without a code. */
  scan: (text: string | null) => scans.give(text),
  /** What the next camera, clip or album request yields. */
  pick: (files: PickedFile[]) => picks.give(files),
  push: (kind: string, extra: unknown): void => void pushes.push({ kind, extra }),
  /** Opens a page by its name, as a server would: false when there is none. */
  open: (_name: string, _params?: Record<string, unknown>): Promise<boolean> => Promise.resolve(false),
  /** The page in front, as it was asked for. */
  front: (): { name?: string; params?: Record<string, unknown> } => ({}),
  back: (): void => undefined,
  /** The number on the app's icon. */
  badge: 0,
  exited: false,
};
