/** The light build has no types of its own. The types of the full build fit. */
declare module 'hls.js/light' {
  export { default } from 'hls.js';
}
