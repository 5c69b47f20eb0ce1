/**
 * Returns a service of the running app by its name in `src/app/checks.strict.ts`. Only exists in the browser, for
 * example inside `page.evaluate`.
 */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
declare function service(name: string): Promise<any>;
