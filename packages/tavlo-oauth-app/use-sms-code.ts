import type { Ref } from 'vue'
import { accepted } from '@kit/data'
import { toast, toastError } from '@kit/messages'
import { useCountdown } from '@kit/use-countdown'
import { SendSmsReq } from '@proto/oauth'
import { onUnmounted, ref } from 'vue'
import { oauthClient } from './clients'

const WAIT_SECONDS = 60

/**
 * Sends SMS codes to a phone number. `code`: what the user has typed. `asked`: how many codes they have requested, plus one after they have
 * left the page. `secondsLeft`: the time until they can request the next code.
 */
export function useSmsCode(phone: Ref<string>) {
  const code = ref('')
  const asked = ref(0)
  const { secondsLeft, start: countDown } = useCountdown(WAIT_SECONDS)
  onUnmounted(() => asked.value++)

  /**
   * Sends at once, even if an earlier request is under way: the user may have corrected a mistyped number. So it does not use `useWrite`,
   * which sends one call at a time.
   */
  async function send() {
    const mobilePhone = phone.value
    const request = ++asked.value
    /**
     * Whether to tell the user the result. False if they have left the page, requested another code, changed the phone number or started to
     * type the code.
     */
    const isAwaited = () => asked.value === request && phone.value === mobilePhone && !code.value
    // Clear the old code, which is no longer valid.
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
