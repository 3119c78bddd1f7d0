import type { Seller } from '../relations'
import { isDone, useLoaded, useWrite } from '@kit/data'
import { findRelations, switchFollow } from '../relations'

/** Loads the followed sellers, the fans or the blocked sellers (see `findRelations`). `useSwitch` creates the write that follows or unfollows one of them. */
export function useRelations(type?: 'follow' | 'fans') {
  const relations = useLoaded(() => findRelations(type))

  /** The service has only one request, which switches between following and not following. So the next tap has to wait until the reloaded list shows the current state. */
  function useSwitch(verb: '关注' | '取消关注', message: string) {
    return useWrite((other: Seller) => switchFollow(other, verb === '关注'), {
      ask: { title: '我的关注', message },
      ok: isDone,
      done: `${verb}成功`,
      failed: `${verb}失败`,
      then: relations.reload,
    })
  }
  return { relations, useSwitch }
}
