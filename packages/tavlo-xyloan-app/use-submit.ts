import type { WriteOptions } from '@kit/data'
import { mayHaveArrived, Stop, useWrite } from '@kit/data'
import { messageOf } from '@kit/messages'

/** A write of the loan pages: "提交成功", and `then` when that has gone; or "提交失败" with the reason. */
export function useSubmit<Args extends unknown[], Reply>(action: (...args: Args) => Promise<Reply>, options: NoInfer<WriteOptions<Args, Reply>> = {}) {
  const { failed = '提交失败', check } = options

  /** The loan pages tell it like a failure. */
  function withObstacle(...args: Args) {
    const obstacle = check?.(...args)
    if (obstacle)
      throw new Error(obstacle)
    return undefined
  }

  /** Not of a slip in the code, which gives no reason, nor of what was never sent. */
  function withVerdict(failure: unknown): never {
    const reason = messageOf(failure, '')
    throw reason && !(failure instanceof Stop) ? Object.assign(new Error(`${failed}：${reason}`), { mayHaveArrived: mayHaveArrived(failure) }) : failure
  }

  return useWrite((...args: Args) => action(...args).catch(withVerdict), { done: '提交成功', wait: 'toast', ...options, failed, check: withObstacle })
}
