/*
 * Drives `shareToWechat` through the real `wechatInPackage` with the Capacitor plugin mocked, so a
 * rejection takes the full path: `ignoreCancelling` swallows a cancel, while the other error
 * travels on through `wechatAnswer` to the toast.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { shareToWechat } from './share-to-wechat'
import { wechatInPackage } from './wechat-in-package'

const plugin = vi.hoisted(() => ({ initialize: async () => {}, isInstalled: async () => ({ installed: true }), share: vi.fn() }))
vi.mock('@capgo/capacitor-wechat', () => ({ CapacitorWechat: plugin }))

afterEach(() => vi.unstubAllGlobals())

it.each([
  ['Invalid URL', '分享失败，请重试'],
  ['User cancelled', undefined],
])('after the error "%s" of WeChat tells the user: %s', async (message, told) => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.stubGlobal('qeltiaPhone', { wechat: wechatInPackage({ appId: 'app', universalLink: 'https://app.test/' }) })
  plugin.share.mockRejectedValue(new Error(message))
  await shareToWechat({ scene: 'WXSceneSession', href: 'https://app.test/1', title: '苹果', imageUrl: '' })
  expect(document.querySelector('.app-toast')?.textContent).toBe(told)
  // On an iPhone, an empty URL is an error.
  expect(plugin.share.mock.lastCall![0].thumbUrl).toBeUndefined()
  // A toast left over from the first row would be found in the second, which expects none.
  document.body.replaceChildren()
})
