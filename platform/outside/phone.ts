import { now } from '../clock'
import { Failure } from '../failure'
import { serveHttp } from '../http'
import { onReset } from '../reset'

/** Until when the carrier's word for a number is good. */
const proofs = new Map<string, number>()

onReset(() => proofs.clear())

/** Whether the carrier has confirmed the number within the last two minutes. Good for one sign-in. */
export function useOneTapProof(phone: string) {
  const end = proofs.get(phone) ?? 0
  proofs.delete(phone)
  return end > now()
}

export default serveHttp({
  /** Stands in for the carrier's one-tap sign-in: `openid` is the number of the phone's card. */
  'POST /outside/phone/getPhoneNumber': async ({ body }) => {
    const { openid } = JSON.parse(String(await body()))
    if (!/^1\d{10}$/.test(openid))
      throw new Failure(5, '本机号码获取失败，请使用其他登录方式')
    proofs.set(openid, now() + 2 * 60 * 1000)
    return { phoneNumber: openid }
  },
})
