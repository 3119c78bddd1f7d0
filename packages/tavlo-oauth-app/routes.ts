export const SIGN_IN_PAGE = '/packages/tavlo-oauth-app/views/login/login'
export const BIND_PAGE = '/packages/tavlo-oauth-app/views/login/wxBind'
/**
 * The home page. After a sign-in, open it with `pages.relaunch`, which closes all other pages: they could show the data
 * of the previous user.
 */
export const ROOT_PAGE = '/pages/index'

/**
 * Whether a page needs no signed-in user: the sign-in pages, the user agreement, the privacy policy, the start guide
 * and the web view.
 */
export function isOpenToAll(route = '') {
  return /^\/(?:packages\/tavlo-oauth-app\/)?views\//.test(route)
}
