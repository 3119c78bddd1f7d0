import { accepted, mayHaveArrived } from '@kit/data'
import { toast, toastError } from '@kit/messages'
import { usePage } from '@kit/pages'
import { storage } from '@kit/storage'
import { useCountdown } from '@kit/use-countdown'
import { SendSmsReq } from '@proto/oauth'
import { onUnmounted, ref, watch } from 'vue'
import { oauthClient } from './clients'
import { SIGN_IN_PAGE } from './routes'

const WAIT_SECONDS = 60
/** In ms: how long a code is valid. */
const CODE_LIFETIME = 300_000

/** The storage key of the latest request for a code. */
const REQUEST = 'smsRequest'
interface SmsRequest { phone: string, sentAt: number, route: string }

/**
 * Returns the request whose code the user was about to type when the app ended: cheap phones end it while the user
 * looks up the code in another app. A page returns only to its own request. The sign-in page, where the app starts
 * again, also accepts the codes of the others.
 */
function findRequest(route: string): SmsRequest | undefined {
  const request = storage.get<SmsRequest | ''>(REQUEST)
  if (request && Date.now() > request.sentAt + CODE_LIFETIME)
    storage.remove(REQUEST)
  else if (request && [request.route, SIGN_IN_PAGE].includes(route))
    return request
}

/**
 * For a page that sends an SMS code to a phone number. It begins at the `step` for the number, or after a restart of
 * the app at the one for the code. `code`: what the user has typed. `asked`: how many codes they have requested, plus
 * one after they have left the page. `secondsLeft`: the time until they can request the next code.
 */
export function useSmsCode() {
  const { route } = usePage()
  const pending = findRequest(route)
  const step = ref<'number' | 'code' | 'password'>(pending ? 'code' : 'number')
  const phone = ref(pending?.phone ?? '')
  const code = ref('')
  const asked = ref(0)
  const { secondsLeft, start: countDown } = useCountdown(WAIT_SECONDS)
  if (pending)
    countDown(pending.sentAt)

  // Forget the request when the user leaves the step for the code.
  watch(step, () => step.value === 'code' || storage.remove(REQUEST))
  onUnmounted(() => {
    asked.value++
    if (step.value === 'code')
      storage.remove(REQUEST)
  })

  /**
   * Sends at once, even if an earlier request is under way: the user may have corrected a mistyped number. So it does
   * not use `useWrite`, which sends one call at a time.
   */
  async function send() {
    const mobilePhone = phone.value
    const request = ++asked.value
    /**
     * Whether to tell the user the result. False if they have left the page, requested another code, changed the phone
     * number or started to type the code.
     */
    const isAwaited = () => asked.value === request && phone.value === mobilePhone && !code.value
    // Clear the old code, which is no longer valid.
    code.value = ''
    step.value = 'code'
    const earlier = storage.get<SmsRequest | ''>(REQUEST)
    storage.set(REQUEST, { phone: mobilePhone, sentAt: Date.now(), route })
    countDown()
    try {
      accepted(await oauthClient.sendSms(SendSmsReq.from({ mobilePhone, type: 'wx' })))
      if (isAwaited())
        toast('验证码已发送', { kind: 'success' })
    }
    catch (error) {
      // No code was sent. An earlier one may still be valid.
      if (asked.value === request && step.value === 'code' && !mayHaveArrived(error))
        storage.set(REQUEST, earlier)
      if (isAwaited())
        toastError(error, '验证码发送失败')
    }
  }

  return { step, phone, code, asked, secondsLeft, send }
}
