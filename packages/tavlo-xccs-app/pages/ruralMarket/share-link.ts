import { shareToWechat } from '@kit/device'
import { chooseOne, toast } from '@kit/messages'
import { settings } from '../../settings'

const targets = [
  { name: '微信好友', icon: './static/weixin.svg', scene: 'WXSceneSession', title: '分享到好友' },
  { name: '微信朋友圈', icon: './static/moments.svg', scene: 'WXSceneTimeline', title: '分享到朋友圈' },
] as const

/** Lets the user share the web page of a product or a seller on WeChat. */
export async function sharePop(id: string) {
  if (!settings.apiUrl)
    return toast('分享功能暂未开通')
  const target = await chooseOne([...targets], '分享到')
  const href = `${settings.apiUrl}xccs/xccsProductInfo/queryById?id=${encodeURIComponent(id)}`
  if (target)
    await shareToWechat({ scene: target.scene, title: target.title, href, imageUrl: settings.shareThumbnail })
}
