/** The light build comes without types. Those of the full build match. */
declare module 'hls.js/light' {
  export { default } from 'hls.js';
}
