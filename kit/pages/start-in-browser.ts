import { createWebHashHistory } from 'vue-router'
import { parseUrl, resolveAddress } from './address'
import { stack } from './pages'
import { watchTaps } from './pause-taps'
import { touchWithMouse } from './touch-with-mouse'

/** Connects the page stack to the browser's history and the phone's back key. */
export function startInBrowser() {
  takeInRealQuery()
  void stack.start(createWebHashHistory())
  // Hide the event from Vant, which would close all dialogs at once: the page stack closes one for each press of the
  // back key. The stack still gets the event, because its own listener was added first.
  window.addEventListener('popstate', event => event.stopImmediatePropagation())
  void listenToBackKey()
  watchTaps()
  touchWithMouse()
}

/**
 * External services put their result before the hash of the URL. This function moves the result into the query of the
 * first page: `/?code=1#/login` becomes `/#/login?code=1`.
 */
function takeInRealQuery() {
  const { hash, pathname, search } = location
  if (!search)
    return
  const { route, query } = parseUrl(hash.slice(1))
  const { url } = resolveAddress(route, { ...query, ...Object.fromEntries(new URLSearchParams(search)) })
  history.replaceState(history.state, '', `${pathname}#${url}`)
}

async function listenToBackKey() {
  const { Capacitor } = window as { Capacitor?: { isNativePlatform: () => boolean } }
  if (!Capacitor?.isNativePlatform())
    return
  const { App } = await import('@capacitor/app')
  // On the first page the back key minimizes the app.
  await App.addListener('backButton', () => stack.pressBack(App.minimizeApp))
}
