import type { CallFailure } from '@proto/runtime'
import { alert, messageOf } from '@kit/feedback'
import { accepted } from '@kit/replies'
import { stop } from '@kit/use-write'

/** Whether a change may have been made although its reply was lost. */
let isInDoubt = false

/**
 * Checks the reply of a change of the password. No service tells whether a lost one was made, and a second try is refused then:
 * the old password, or the code, is worth nothing any more. So the user is told what to try.
 */
export async function passwordChanged<Reply>(sent: Promise<Reply>, ok?: (reply: Reply) => boolean) {
  try {
    accepted(await sent, ok)
    isInDoubt = false
  }
  catch (failure) {
    isInDoubt ||= !!(failure as Partial<CallFailure>).mayHaveArrived
    if (!isInDoubt)
      throw failure
    alert('修改可能已经成功：请用新密码登录试试，不行再重新设置。', { title: messageOf(failure, '修改密码失败'), confirmText: '我知道了' })
    stop()
  }
}
