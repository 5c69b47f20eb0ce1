/** Passes values from a test to the app. `next` may be called before or after `give`. */
class ValueQueue<T> {
  private readonly values: T[] = [];
  private readonly waiting = new Set<(value: T) => void>();

  give(value: T): void {
    const [first] = this.waiting;
    if (!first) return void this.values.push(value);
    this.waiting.delete(first);
    first(value);
  }

  takeGiven(): T | undefined {
    return this.values.shift();
  }

  /** Waits for a value until `signal` aborts. The promise then never resolves. */
  next(signal?: AbortSignal): Promise<T> {
    return new Promise((resolve) => {
      if (this.values.length) return resolve(this.values.shift() as T);
      this.waiting.add(resolve);
      signal?.addEventListener('abort', () => this.waiting.delete(resolve));
    });
  }
}

export interface PickedFile {
  name: string;
  type: string;
  base64: string;
}

export const scans = new ValueQueue<string | null>();
export const picks = new ValueQueue<PickedFile[]>();
/** Push messages that came before the app listened. */
export const pushes: { kind: string; extra: unknown }[] = [];

/**
 * Controls the device services in a browser, for tests or from the console. The app replaces `push`, `open`, `front`
 * and `back` when it starts.
 */
export const browserDevice = {
  /** Passes a text to the open or next scanner. null closes the scanner without a code. */
  scan: (text: string | null) => scans.give(text),
  /** Sets the files that the camera or the album returns next. */
  pick: (files: PickedFile[]) => picks.give(files),
  push: (kind: string, extra: unknown): void => void pushes.push({ kind, extra }),
  /** Opens a page by its name, like a push message does. Resolves with false if there is no such page. */
  open: (_name: string, _params?: Record<string, unknown>): Promise<boolean> => Promise.resolve(false),
  /** The name and parameters of the page in front. */
  front: (): { name?: string; params?: Record<string, unknown> } => ({}),
  back: (): void => undefined,
  badge: 0,
  exited: false,
};
