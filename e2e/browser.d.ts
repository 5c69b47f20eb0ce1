/** A core service of the running app by its name. Only for functions that run in the browser. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
declare function service(name: string): Promise<any>;
