// Adds the pages to the type `Pages`. Otherwise, code that opens a page by name wouldn't compile in unit tests.
import type {} from '../app/pages';

/** Replaces the browser's observers, which jsdom lacks. Reports nothing. */
class Observer {
  observe() {}
  unobserve() {}
  disconnect() {}
  takeRecords() {
    return [];
  }
}
Object.assign(globalThis, { IntersectionObserver: Observer, ResizeObserver: Observer });
globalThis.matchMedia ??= ((query: string) => ({
  matches: false,
  media: query,
  addEventListener() {},
  removeEventListener() {},
})) as never;
