import { pages } from '@kit/pages'

/** The form pages whose new goods have been published. */
export const posted = new WeakSet<object>()

/** Opens the form for new goods. If the user has left an unsent form to look at this page, goes back to that form. */
export function openRelease(route: string) {
  const { below } = pages
  const isUnsentForm = below?.route === route && !below.query.id && !posted.has(below)
  return isUnsentForm ? pages.back() : pages.open(route)
}
