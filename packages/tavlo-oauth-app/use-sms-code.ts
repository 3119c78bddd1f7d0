import type { Ref } from 'vue'
import { accepted } from '@kit/data'
import { toast, toastError } from '@kit/messages'
import { useCountdown } from '@kit/use-countdown'
import { SendSmsReq } from '@proto/oauth'
import { onUnmounted, ref } from 'vue'
import { oauthClient } from './clients'

const WAIT_SECONDS = 60

/** Sends SMS codes to a number and counts down to when the next may be asked for; 0 means now. `code` is what the user types, `asked` how often he has asked for one. */
export function useSmsCode(phone: Ref<string>) {
  const code = ref('')
  const asked = ref(0)
  const { secondsLeft, start: countDown } = useCountdown(WAIT_SECONDS)
  onUnmounted(() => asked.value++)

  /** No `useWrite`: that has one call at a time, and a corrected number must not wait for the mistyped one. */
  async function send() {
    const mobilePhone = phone.value
    const own = ++asked.value
    /** How the call ends is nothing to who has asked again, has the code already or has gone. */
    const isAwaited = () => asked.value === own && phone.value === mobilePhone && !code.value
    // With a new code under way the old one is worth nothing.
    code.value = ''
    countDown()
    try {
      accepted(await oauthClient.sendSms(SendSmsReq.from({ mobilePhone, type: 'wx' })))
      if (isAwaited())
        toast('验证码已发送', { kind: 'success' })
    }
    catch (error) {
      if (isAwaited())
        toastError(error, '验证码发送失败')
    }
  }

  return { code, asked, secondsLeft, send }
}
