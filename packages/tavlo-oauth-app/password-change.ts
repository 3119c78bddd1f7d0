import { accepted, findIfLost, mayHaveArrived } from '@kit/data'
import { OAuthPassword } from '@proto/oauth'
import { oauthClient } from './clients'
import { isOutage } from './msg-status'

/** The last change whose reply was lost: it may be made later than the app has looked. */
let doubt: string | undefined

/**
 * Checks the reply of a change of the password. When it was lost, or when a second try is refused because the first has arrived
 * (the old password, or the code, is worth nothing then), what counts is whether the account opens with the new one.
 */
export async function passwordChanged<Reply>(username: string, password: string, sent: Promise<Reply>, ok?: (reply: Reply) => boolean) {
  const own = JSON.stringify([username, password])
  const opens = () => oauthClient.authorizePwd(OAuthPassword.from({ username, password }))
    .then(() => true as const, failure => isOutage(failure) ? Promise.reject(failure) : undefined)

  try {
    const reply = await findIfLost<Reply | true>(sent, () => {
      doubt = own
      return opens()
    })
    if (reply !== true)
      accepted(reply, ok)
  }
  catch (failure) {
    if (mayHaveArrived(failure) || doubt !== own || !await opens().catch(() => undefined))
      throw failure
  }
}
