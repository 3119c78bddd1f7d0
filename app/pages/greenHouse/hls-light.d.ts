// The light build of hls.js has no type declarations, so use those of the full build.
declare module 'hls.js/light' {
  export { default } from 'hls.js'
}
