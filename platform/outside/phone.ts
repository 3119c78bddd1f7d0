import { now } from '../clock'
import { Failure } from '../failure'
import { serveHttp } from '../http'
import { onReset } from '../reset'

/** The phone numbers that the mobile operator has confirmed, each with the time when the confirmation expires. */
const proofs = new Map<string, number>()

onReset(() => proofs.clear())

/**
 * Whether the mobile operator has confirmed the number within the last two minutes. Each confirmation is valid
 * for one sign-in.
 */
export function useOneTapProof(phone: string) {
  const end = proofs.get(phone) ?? 0
  proofs.delete(phone)
  return end > now()
}

export default serveHttp({
  /** Simulates the mobile operator's one-tap sign-in. Here, `openid` is simply the phone number. */
  'POST /outside/phone/getPhoneNumber': async ({ body }) => {
    const { openid } = JSON.parse(String(await body()))
    if (!/^1\d{10}$/.test(openid))
      throw new Failure(5, '本机号码获取失败，请使用其他登录方式')
    proofs.set(openid, now() + 2 * 60 * 1000)
    return { phoneNumber: openid }
  },
})
