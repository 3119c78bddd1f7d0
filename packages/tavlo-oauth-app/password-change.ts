import { accepted, findIfLost, mayHaveArrived } from '@kit/data'
import { OAuthPassword } from '@proto/oauth'
import { oauthClient } from './clients'
import { isOutage } from './msg-status'

/** The last change whose reply was lost. The service may still store it after the app has tested the new password. */
let unanswered: string | undefined

/**
 * Checks the reply to a password change. If it was lost, or if a retry is refused because the first try was successful (the old
 * password or the SMS code is then no longer valid), the app tests whether the user can sign in with the new password.
 */
export async function passwordChanged<Reply>(username: string, password: string, sent: Promise<Reply>, ok?: (reply: Reply) => boolean) {
  const change = JSON.stringify([username, password])
  const testNewPassword = () => oauthClient.authorizePwd(OAuthPassword.from({ username, password }))
    .then(() => true as const, failure => isOutage(failure) ? Promise.reject(failure) : undefined)

  try {
    const reply = await findIfLost<Reply | true>(sent, () => {
      unanswered = change
      return testNewPassword()
    })
    if (reply !== true)
      accepted(reply, ok)
  }
  catch (failure) {
    if (mayHaveArrived(failure) || unanswered !== change || !await testNewPassword().catch(() => undefined))
      throw failure
  }
}
