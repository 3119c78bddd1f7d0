const OWN_PACKAGE = 'tavlo-qelt-app'

/** The route of a page named with its package: the app's own pages stand at the root, all others in the packages folder. */
export function appRoute(path: string): string {
  return path.startsWith(OWN_PACKAGE) ? path.slice(OWN_PACKAGE.length) : `packages/${path}`
}
