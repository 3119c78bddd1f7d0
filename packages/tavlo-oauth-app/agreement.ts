import { confirm } from '@kit/messages'
import { pages } from '@kit/pages'
import { config } from '@packages/tavlo-core-app/config'
import { useUserStore } from './stores/user'

/** Whether the user has agreed to the user agreement and the privacy policy. Asks them if they have not. */
export async function agreed(): Promise<boolean> {
  const user = useUserStore()
  if (user.loginChecked)
    return true
  const yes = await confirm({
    title: '温馨提示',
    message: '请仔细阅读《用户服务协议》和《隐私政策》并勾选同意',
    cancelText: '取消',
    confirmText: '同意',
  })
  if (yes)
    user.SET_LOGIN_CHECKED(true)
  return yes
}

type Document = 'agreement' | 'policy'

/** The URL of the published document, or of the copy in the app if none is configured. */
export function documentUrl(name: Document) {
  return new URL(config[name] || `hybrid/html/${name}.html`, document.baseURI).href
}

export function openDocument(name: Document) {
  return config[name] ? pages.open('/views/webview', { url: documentUrl(name) }) : pages.open(`/views/${name}`)
}
