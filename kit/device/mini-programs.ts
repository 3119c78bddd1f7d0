import type { MiniProgram } from './phone-services'
import { log } from '../log'
import { openUrl } from './open-url'
import { wechat } from './phone-services'
import { wechatAnswer } from './wechat-answer'

/** Starts a mini program in Alipay. Resolves to false if Alipay is not installed. */
export function openAlipayProgram(appId: string) {
  const url = `alipays://platformapi/startapp?appId=${encodeURIComponent(appId)}`
  return window.qeltiaPhone?.openApp?.(url) ?? openUrl(url)
}

/** Starts a mini program in WeChat. Resolves to false if WeChat is not installed or refuses. */
export async function openWechatProgram(program: MiniProgram) {
  try {
    const service = window.qeltiaPhone?.wechat
    if (!service?.launchMiniProgram || !(await wechat.services()).includes('weixin'))
      return false
    await wechatAnswer(service.launchMiniProgram(program))
    return true
  }
  catch (error) {
    log(error)
    return false
  }
}
