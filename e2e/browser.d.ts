/**
 * Returns a service of the app by its name in `src/app/checks.strict.ts`. Exists only in the browser, so call it inside
 * `page.evaluate`.
 */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
declare function service(name: string): Promise<any>;
