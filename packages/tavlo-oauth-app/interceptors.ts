import type { CallFailure, ClientOptions, StreamInterceptor, UnaryInterceptor } from '@proto/runtime'
import { logError } from '@kit/log'
import { settings } from '@packages/tavlo-core-app/settings'
import { isOutage, MsgStatus, UNAUTHENTICATED, UNAVAILABLE } from './msg-status'
import { useUserStore } from './stores/user'

/** A failure that the page can show: the server's own when it has a message, else the table's entry for its code. */
function readable(failure: CallFailure): CallFailure {
  if (failure.message)
    return failure
  const entry = { ...MsgStatus.get(failure.code) ?? MsgStatus.get(2)!, mayHaveArrived: failure.mayHaveArrived }
  // The phone knows better than the table why nobody has answered.
  if (isOutage(failure) && !navigator.onLine)
    return { ...entry, message: '网络连接失败，请检查网络' }
  return failure.code === UNAVAILABLE ? { ...entry, message: '暂时无法连接服务，请稍后重试' } : entry
}

/** What has become of the renewal says nothing of the call that waited for it. */
function neverSent(failure: unknown): never {
  const { code, message } = failure as CallFailure
  throw isOutage(failure) ? { ...MsgStatus.get(code), message } : failure
}

const tokenUnary: UnaryInterceptor = {
  async intercept(request, invoke) {
    const user = useUserStore()
    const token = await user.accessToken().catch(neverSent)
    request.getMetadata().Authorization = `Bearer ${token}`

    const outcome = await invoke(request).then(reply => ({ reply }), (failure: CallFailure) => ({ failure }))
    // What comes after the sign-out reaches nobody.
    await user.sameUser()
    if ('reply' in outcome)
      return outcome.reply

    if (outcome.failure.code === UNAUTHENTICATED && token === user.heldToken)
      user.refreshToken().catch(() => {})
    const shown = readable(outcome.failure)
    logError(shown)
    throw shown
  },
}

const tokenStream: StreamInterceptor = {
  intercept(request, invoke) {
    request.getMetadata().Authorization = `Bearer ${useUserStore().heldToken}`
    return invoke(request)
  },
}

const oauthUnary: UnaryInterceptor = {
  async intercept(request, invoke) {
    request.getMetadata().Authorization = `basic ${settings.oauthClientId}:${settings.oauthClientSecret}`
    try {
      return await invoke(request)
    }
    catch (failure) {
      throw readable(failure as CallFailure)
    }
  },
}

/** For every service client but the sign-in service's: the user's token goes with each call. */
export const tokenOpts: ClientOptions = { unaryInterceptors: [tokenUnary] }
export const tokenStreamOpts: ClientOptions = { streamInterceptors: [tokenStream] }
/** For the sign-in service: the app's own credential. */
export const oauthOpts: ClientOptions = { unaryInterceptors: [oauthUnary] }
