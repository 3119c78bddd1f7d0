const OWN_PACKAGE = 'tavlo-qelt-app'

/**
 * Returns the route of a page: "/pages/index" for "tavlo-qelt-app/pages/index" (this app),
 * "packages/tavlo-xccs-app/pages/index" for a page of another package.
 */
export function appRoute(path: string): string {
  return path.startsWith(OWN_PACKAGE) ? path.slice(OWN_PACKAGE.length) : `packages/${path}`
}
