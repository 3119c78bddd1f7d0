import { alert, messageOf } from '@kit/feedback'
import { accepted, ifLost } from '@kit/replies'
import { stop } from '@kit/use-write'
import { signInOf, useUserStore } from './stores/user'

/** The change that may have been made although its reply was lost. */
let doubt: string | undefined

/**
 * Checks the reply of a change of the password. No service tells whether a lost one was made, and a second try is refused then:
 * the old password, or the code, is worth nothing any more. So the user is told what to try. `change` tells one change from
 * another: the new password, and whose it is where nobody is signed in.
 */
export async function passwordChanged<Reply>(sent: Promise<Reply>, ok?: (reply: Reply) => boolean, ...change: string[]) {
  const own = JSON.stringify([signInOf(useUserStore().token), ...change])
  try {
    accepted(await ifLost(sent, () => doubt = own), ok)
    doubt = undefined
  }
  catch (failure) {
    if (doubt !== own)
      throw failure
    alert('修改可能已经成功：请用新密码登录试试，不行再重新设置。', { title: messageOf(failure, '修改密码失败'), confirmText: '我知道了' })
    stop()
  }
}
