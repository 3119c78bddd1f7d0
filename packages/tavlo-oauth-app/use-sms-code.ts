import type { Ref } from 'vue'
import { useWrite } from '@kit/use-write'
import { SendSmsReq } from '@proto/oauth'
import { onUnmounted, ref } from 'vue'
import { oauthClient } from './clients'

const WAIT_SECONDS = 60

/** Sends SMS codes to a number and counts down to when the next may be asked for; 0 means now. `code` is what the user types. */
export function useSmsCode(phone: Ref<string>) {
  const code = ref('')
  const secondsLeft = ref(0)
  let timer: ReturnType<typeof setInterval>
  onUnmounted(() => clearInterval(timer))

  function countDown() {
    clearInterval(timer)
    // By the clock: the phone halts timers while its owner looks the code up among his messages.
    const end = Date.now() + WAIT_SECONDS * 1000
    secondsLeft.value = WAIT_SECONDS
    timer = setInterval(() => {
      secondsLeft.value = Math.max(0, Math.round((end - Date.now()) / 1000))
      if (!secondsLeft.value)
        clearInterval(timer)
    }, 1000)
  }

  const send = useWrite(() => {
    // With a new code under way the old one is worth nothing.
    code.value = ''
    countDown()
    return oauthClient.sendSms(SendSmsReq.from({ mobilePhone: phone.value, type: 'wx' }))
  }, { mask: '正在获取验证码', repeatable: true, failed: '验证码发送失败', done: '验证码已发送' })

  return { code, secondsLeft, send }
}
