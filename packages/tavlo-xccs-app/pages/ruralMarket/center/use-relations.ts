import type { Seller } from '../relations'
import { isDone, useLoaded, useWrite } from '@kit/data'
import { findRelations, switchFollow } from '../relations'

/** One of the lists of `findRelations`. */
export function useRelations(type?: 'follow' | 'fans') {
  const relations = useLoaded(() => findRelations(type))

  /** The request only switches: it stays locked until the list shows the new state. */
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
