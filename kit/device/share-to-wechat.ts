import type { SharedPage } from './phone-services'
import { log, logError } from '../log'
import { toastError } from '../messages/feedback'
import { share } from './share'
import { wechatAnswer } from './wechat-answer'

/** Shares a web page in WeChat. Without WeChat, it opens the phone's share sheet or copies the link. */
export async function shareToWechat(page: SharedPage) {
  const wechat = window.qeltiaPhone?.wechat
  if (wechat?.share && (await wechat.services().catch(logError))?.includes('weixin'))
    await wechatAnswer(wechat.share(page)).then(() => log('分享成功'), error => void toastError(error, '分享失败，请重试'))
  else
    await share({ title: page.title, url: page.href })
}
