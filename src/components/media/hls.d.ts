/** The smaller build ships without types; it has those of the whole. */
declare module 'hls.js/light' {
  export { default } from 'hls.js';
}
