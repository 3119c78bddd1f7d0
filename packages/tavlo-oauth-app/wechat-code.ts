/*
 * Signing in with WeChat in a browser: WeChat's page sends the user back to the app with a `code`, which stands for
 * their WeChat account, and with the `state` that the app has given to that page.
 *
 * A stranger can send a link with a code of their own. If the app used it, the user would bind the stranger's WeChat
 * account to their own phone number, and the stranger could then sign in as this user. So a code counts only with a
 * state that this phone has issued.
 */
import { storage } from '@kit/storage'
import { settings } from '@packages/tavlo-core-app/settings'

const KEY = 'wxState'

/** Whether this phone has issued the state. It counts only once. */
export function isOwnState(state: string) {
  const issued = storage.get<string>(KEY)
  storage.remove(KEY)
  return state === issued
}

/**
 * Leaves the app for WeChat's page, which opens the app again with a code of this user. The promise never
 * resolves. Does nothing and returns undefined outside of WeChat's own browser, because no other browser can show
 * that page, and if the phone cannot store the state: the app would not recognise it afterwards, and open WeChat's
 * page again and again.
 */
export function openWeChatPage(): Promise<never> | undefined {
  if (!settings.wxH5Id || !/MicroMessenger/i.test(navigator.userAgent))
    return undefined
  const state = Array.from(crypto.getRandomValues(new Uint32Array(4)), number => number.toString(36)).join('')
  if (!storage.set(KEY, state))
    return undefined
  const query = new URLSearchParams({
    appid: settings.wxH5Id,
    redirect_uri: location.origin + location.pathname,
    response_type: 'code',
    scope: 'snsapi_userinfo',
    state,
  })
  location.replace(`https://open.weixin.qq.com/connect/oauth2/authorize?${query}#wechat_redirect`)
  return new Promise(() => {})
}
