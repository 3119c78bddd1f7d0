import type { MiniProgram } from './phone-services'
import { log } from '../log'
import { openUrl } from './open-url'
import { wechat } from './phone-services'

/** Starts a mini program in Alipay. False on a phone without it. */
export function openAlipayProgram(appId: string) {
  const url = `alipays://platformapi/startapp?appId=${encodeURIComponent(appId)}`
  return window.qeltiaPhone?.openApp?.(url) ?? openUrl(url)
}

/** Starts a mini program in WeChat. False on a phone without it, and when it refuses. */
export async function openWechatProgram(program: MiniProgram) {
  try {
    const service = window.qeltiaPhone?.wechat
    if (!service?.launchMiniProgram || !(await wechat.services()).includes('weixin'))
      return false
    await service.launchMiniProgram(program)
    return true
  }
  catch (error) {
    log(error)
    return false
  }
}
