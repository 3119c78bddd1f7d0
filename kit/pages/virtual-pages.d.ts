/**
 * Gives the generated list of pages the type that the page stack expects.
 */
declare module 'virtual:pages' {
  const pages: import('./stack').PageLoaders
  export default pages
}
