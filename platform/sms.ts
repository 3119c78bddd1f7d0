import { now } from './clock'
import { Failure } from './failure'
import { options } from './options'
import { onReset } from './reset'

interface Sent { phone: string, code: string, date: number, tries: number }

/** All SMS codes that were sent, the latest last. */
export const inbox: Sent[] = []

onReset(() => inbox.length = 0)

/** Returns the latest code of a number if it is still valid. */
function openCode(phone: string) {
  const last = inbox.findLast(sent => sent.phone === phone)
  return last && last.tries < 5 && now() - last.date < 5 * 60 * 1000 ? last : undefined
}

/**
 * Sends a six-digit code. Refuses to send another one to the same number within 50 seconds, unless the last code is
 * no longer valid.
 */
export function sendCode(phone: string) {
  if (!/^1[3-9]\d{9}$/.test(phone))
    throw new Failure(3, '请输入正确的手机号码')
  const last = openCode(phone)
  if (last && now() - last.date < 50 * 1000)
    throw new Failure(8, '验证码已发送，请稍后再试')
  const code = String(crypto.getRandomValues(new Uint32Array(1))[0]! % 1000000).padStart(6, '0')
  inbox.push({ phone, code, date: now(), tries: 0 })
  options.log(`短信 ${phone}：您的验证码是 ${code}，5分钟内有效`)
}

/**
 * Checks a code. Only the latest code of a number is valid. It becomes invalid when it has been used, after five wrong
 * attempts or after five minutes.
 */
export function useCode(phone: string, code: string) {
  const sent = openCode(phone)
  if (!sent)
    return false
  const isRight = sent.code === code
  sent.tries += isRight ? 5 : 1
  return isRight
}
