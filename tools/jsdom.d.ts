/** What the phone's project files need of it; it brings no types. */
declare module 'jsdom' {
  export class JSDOM {
    constructor(text: string, options: { contentType: string });
    readonly window: { document: Document };
    serialize(): string;
  }
}
