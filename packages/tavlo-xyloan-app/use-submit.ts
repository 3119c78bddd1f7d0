import type { WriteOptions } from '@kit/use-write'
import type { CallFailure } from '@proto/runtime'
import { useWrite } from '@kit/use-write'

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

  function withVerdict(failure: CallFailure): never {
    if (typeof failure?.code !== 'number')
      throw failure
    throw Object.assign(new Error([failed, failure.message].filter(Boolean).join('：')), { mayHaveArrived: failure.mayHaveArrived })
  }

  return useWrite((...args: Args) => action(...args).catch(withVerdict), { done: '提交成功', wait: 'toast', ...options, failed, check: withObstacle })
}
