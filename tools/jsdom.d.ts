/** jsdom comes without types. */
declare module 'jsdom' {
  // TypeScript rejects other members of jsdom until they are declared here.
  export class JSDOM {
    constructor(text: string, options: { contentType: string });
    readonly window: { document: Document };
    serialize(): string;
  }
}
