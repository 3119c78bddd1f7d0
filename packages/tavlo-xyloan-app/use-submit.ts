import type { WriteOptions } from '@kit/data'
import { mayHaveArrived, Stop, useWrite } from '@kit/data'
import { messageOf } from '@kit/messages'

/** `useWrite` for the loan pages. It shows "提交成功" and runs `then` after the toast, or it shows "提交失败" with the reason. */
export function useSubmit<Args extends unknown[], Reply>(action: (...args: Args) => Promise<Reply>, options: NoInfer<WriteOptions<Args, Reply>> = {}) {
  const { failed = '提交失败', check } = options

  /** Throws the message of `check`, so that it is shown like a failure. */
  function throwObstacle(...args: Args) {
    const obstacle = check?.(...args)
    if (obstacle)
      throw new Error(obstacle)
    return undefined
  }

  /** Puts "提交失败：" before the reason of a failure. Two kinds of errors stay unchanged: errors in the code, which have no reason for the user, and a `Stop`, after which nothing was sent. */
  function throwWithPrefix(failure: unknown): never {
    const reason = messageOf(failure, '')
    throw reason && !(failure instanceof Stop) ? Object.assign(new Error(`${failed}：${reason}`), { mayHaveArrived: mayHaveArrived(failure) }) : failure
  }

  return useWrite((...args: Args) => action(...args).catch(throwWithPrefix), { done: '提交成功', wait: 'toast', ...options, failed, check: throwObstacle })
}
