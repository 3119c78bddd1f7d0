import type { WriteOptions } from '@kit/data'
import { mayHaveArrived, Stop, useWrite } from '@kit/data'
import { messageOf } from '@kit/messages'

/**
 * `useWrite` with defaults for the loan pages. After a success it shows the toast "提交成功", and runs `then` when the
 * toast has disappeared. After a failure it shows "提交失败：" and the reason.
 */
export function useSubmit<Args extends unknown[], Reply>(
  action: (...args: Args) => Promise<Reply>,
  options: NoInfer<WriteOptions<Args, Reply>> = {},
) {
  const { failed = '提交失败', check } = options

  /**
   * If `check` returns a reason why the form cannot be sent, throws it as an error: `useWrite` then shows an error
   * toast instead of a plain one.
   */
  function throwObstacle(...args: Args) {
    const obstacle = check?.(...args)
    if (obstacle)
      throw new Error(obstacle)
    return undefined
  }

  /**
   * Puts the text `failed` before the reason of a failure: "提交失败：余额不足". Errors without a message for the user stay
   * unchanged. So does a `Stop`: the action has ended before it sent anything, so the submission has not failed.
   */
  function throwWithPrefix(failure: unknown): never {
    const reason = messageOf(failure, '')
    throw reason && !(failure instanceof Stop)
      ? Object.assign(new Error(`${failed}：${reason}`), { mayHaveArrived: mayHaveArrived(failure) })
      : failure
  }

  return useWrite((...args: Args) => action(...args).catch(throwWithPrefix), {
    done: '提交成功',
    wait: 'toast',
    ...options,
    failed,
    check: throwObstacle,
  })
}
