export const SIGN_IN_PAGE = '/packages/tavlo-oauth-app/views/login/login'
export const BIND_PAGE = '/packages/tavlo-oauth-app/views/login/wxBind'
/** After a sign-in it is opened anew, by `pages.relaunch`: an older one would show what the user before has seen. */
export const ROOT_PAGE = '/pages/index'

/** The sign-in pages, the documents that they lead to and the start guide. */
export function isOpenToAll(route = '') {
  return /^\/(?:packages\/tavlo-oauth-app\/)?views\//.test(route)
}
