import { createWebHashHistory } from 'vue-router'
import { parseUrl, resolveAddress } from './address'
import { stack } from './pages'
import { watchTaps } from './rest'

/** Starts the stack on the browser's history and the phone's back key. */
export function startInBrowser() {
  takeInRealQuery()
  void stack.start(createWebHashHistory())
  // Dialogs close themselves on this event; here the page on top decides, and one that asks back would lose its question.
  window.addEventListener('popstate', event => event.stopImmediatePropagation())
  void listenToBackKey()
  watchTaps()
}

/** An outside service that sends the user back puts its answer before the hash: the first page finds it in its query. */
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
  // On the first page the key leaves the app, which stays as it is in the background.
  await App.addListener('backButton', () => stack.pressBack(App.minimizeApp))
}
