import { accepted, findIfLost, mayHaveArrived } from '@kit/data'
import { OAuthPassword } from '@proto/oauth'
import { oauthClient } from './clients'
import { isOutage } from './msg-status'

/**
 * The user name and new password of the last change whose reply was lost, as JSON. Used to recognise a retry: the
 * service refuses it if the first try has changed the password after all.
 */
let unanswered: string | undefined

/**
 * Checks the reply to a password change. If the reply is lost, the app tries to sign in with the new password: if that
 * works, the change was successful. The app does the same if a retry is refused after a lost reply: the first try may
 * have been successful, and the old password or the SMS code is then no longer valid.
 */
export async function passwordChanged<Reply>(
  username: string,
  password: string,
  sent: Promise<Reply>,
  ok?: (reply: Reply) => boolean,
) {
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
