export const SIGN_IN_PAGE = '/packages/tavlo-oauth-app/views/login/login'
export const BIND_PAGE = '/packages/tavlo-oauth-app/views/login/wxBind'
/** After a sign-in open it with `pages.relaunch`: a page that is still open would show the data of the previous user. */
export const ROOT_PAGE = '/pages/index'

/** Whether a page opens without a sign-in: the sign-in pages, the user agreement, the privacy policy and the start guide. */
export function isOpenToAll(route = '') {
  return /^\/(?:packages\/tavlo-oauth-app\/)?views\//.test(route)
}
