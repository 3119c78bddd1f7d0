import type { Ref } from 'vue'
import { loading, toast, toastError } from '@kit/feedback'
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

  async function send() {
    // With a new code under way the old one is worth nothing.
    code.value = ''
    countDown()
    const done = loading('正在获取验证码')
    try {
      await oauthClient.sendSms(new SendSmsReq().setMobilePhone(phone.value).setType('wx'))
      done()
      toast('验证码已发送')
    }
    catch (e) {
      done()
      toastError(e, '验证码发送失败')
    }
  }

  return { code, secondsLeft, send }
}
