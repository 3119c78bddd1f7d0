const OWN_PACKAGE = 'tavlo-qelt-app'

/** Converts a page's package and path to its route. The app's own pages are at the root, those of other packages under "packages/". */
export function appRoute(path: string): string {
  return path.startsWith(OWN_PACKAGE) ? path.slice(OWN_PACKAGE.length) : `packages/${path}`
}
