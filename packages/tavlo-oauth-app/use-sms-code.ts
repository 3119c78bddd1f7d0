import type { Ref } from 'vue'
import { useCountdown } from '@kit/use-countdown'
import { useWrite } from '@kit/use-write'
import { SendSmsReq } from '@proto/oauth'
import { ref } from 'vue'
import { oauthClient } from './clients'

const WAIT_SECONDS = 60

/** Sends SMS codes to a number and counts down to when the next may be asked for; 0 means now. `code` is what the user types. */
export function useSmsCode(phone: Ref<string>) {
  const code = ref('')
  const { secondsLeft, start: countDown } = useCountdown(WAIT_SECONDS)

  const send = useWrite(() => {
    // With a new code under way the old one is worth nothing.
    code.value = ''
    countDown()
    return oauthClient.sendSms(SendSmsReq.from({ mobilePhone: phone.value, type: 'wx' }))
  }, { repeatable: true, failed: '验证码发送失败', done: '验证码已发送' })

  return { code, secondsLeft, send }
}
