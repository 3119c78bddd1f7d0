import type { Ref } from 'vue'
import { toast, toastError } from '@kit/feedback'
import { accepted } from '@kit/replies'
import { useCountdown } from '@kit/use-countdown'
import { SendSmsReq } from '@proto/oauth'
import { ref } from 'vue'
import { oauthClient } from './clients'

const WAIT_SECONDS = 60

/** Sends SMS codes to a number and counts down to when the next may be asked for; 0 means now. `code` is what the user types. */
export function useSmsCode(phone: Ref<string>) {
  const code = ref('')
  const { secondsLeft, start: countDown } = useCountdown(WAIT_SECONDS)

  /** No `useWrite`: that has one call at a time, and a corrected number must not wait for the mistyped one. */
  async function send() {
    const mobilePhone = phone.value
    const isCurrent = () => phone.value === mobilePhone
    // With a new code under way the old one is worth nothing.
    code.value = ''
    countDown()
    try {
      accepted(await oauthClient.sendSms(SendSmsReq.from({ mobilePhone, type: 'wx' })))
      if (isCurrent())
        toast('验证码已发送', { kind: 'success' })
    }
    catch (error) {
      if (isCurrent())
        toastError(error, '验证码发送失败')
    }
  }

  return { code, secondsLeft, send }
}
