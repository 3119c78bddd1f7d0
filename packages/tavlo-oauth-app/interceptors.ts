import type { CallFailure, ClientOptions, StreamInterceptor, UnaryInterceptor } from '@proto/runtime'
import { logError } from '@kit/log'
import { messageOf } from '@kit/messages'
import { noteServerTime } from '@kit/server-time'
import { settings } from '@packages/tavlo-core-app/settings'
import { ALREADY_EXISTS, isOutage, MsgStatus, PERMISSION_DENIED, UNAUTHENTICATED, UNAVAILABLE } from './msg-status'
import { useUserStore } from './stores/user'

/**
 * The status codes whose message in `MsgStatus` tells a user something. The others, such as "失败前提条件", say less than the
 * page that has made the call.
 */
const codesForUsers = [ALREADY_EXISTS, PERMISSION_DENIED, UNAUTHENTICATED]

/**
 * Returns the failure with a message for the user: the server's own, or one for its code. The message is empty if the
 * page should say what has failed.
 */
function readable(failure: CallFailure): CallFailure {
  if (messageOf(failure, ''))
    return failure
  const entry = { ...MsgStatus.get(failure.code) ?? MsgStatus.get(2)!, mayHaveArrived: failure.mayHaveArrived }
  // If the phone is offline, say so: this helps the user more than the message for the code.
  if (isOutage(failure) && !navigator.onLine)
    return { ...entry, message: '网络连接失败，请检查网络' }
  if (failure.code === UNAVAILABLE)
    return { ...entry, message: '暂时无法连接服务，请稍后重试' }
  return codesForUsers.includes(failure.code) ? entry : { ...entry, message: '' }
}

/**
 * Fails a call because its token could not be renewed. Removes `mayHaveArrived` from the renewal's failure, because the
 * call itself was never sent.
 */
export function throwAsUnsent(failure: unknown): never {
  const { code, message } = failure as CallFailure
  throw isOutage(failure) ? { ...MsgStatus.get(code), message } : failure
}

const tokenUnary: UnaryInterceptor = {
  async intercept(request, invoke) {
    const user = useUserStore()
    const send = async (token: string) => {
      request.getMetadata().Authorization = `Bearer ${token}`
      const outcome = await invoke(request).then(reply => ({ reply }), (failure: CallFailure) => ({ failure }))
      // If the user has signed out meanwhile, `sameUser` restarts the app and never resolves. The reply is dropped.
      await user.sameUser()
      return outcome
    }

    const token = await user.accessToken().catch(throwAsUnsent)
    let outcome = await send(token)
    // The service has refused the token, so it has done nothing. Some services keep one token for each account: signing
    // in on a second phone then ends the token of the first.
    if ('failure' in outcome && outcome.failure.code === UNAUTHENTICATED)
      outcome = await send(await user.accessToken(token).catch(throwAsUnsent))
    if ('reply' in outcome) {
      noteServerTime(outcome.reply.getMetadata().date)
      return outcome.reply
    }

    const shown = readable(outcome.failure)
    // Also log the server's own text, which `shown` may lack.
    logError(shown, outcome.failure.message)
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

/** For calls that need a signed-in user: adds the user's token. */
export const tokenOpts: ClientOptions = { unaryInterceptors: [tokenUnary] }
export const tokenStreamOpts: ClientOptions = { streamInterceptors: [tokenStream] }
/** For the sign-in service and the captcha: adds the app's own credentials, because the user may not be signed in. */
export const oauthOpts: ClientOptions = { unaryInterceptors: [oauthUnary] }
