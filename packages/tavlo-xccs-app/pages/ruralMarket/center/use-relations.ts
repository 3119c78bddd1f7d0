import type { DialogTexts } from '@kit/messages'
import type { Seller } from '../relations'
import { isDone, useLoaded, useWrite } from '@kit/data'
import { findRelations, switchFollow } from '../relations'

/** Loads the sellers that the user follows, the user's fans or, without a type, the blocked sellers. */
export function useRelations(type?: 'follow' | 'fans') {
  const relations = useLoaded(() => findRelations(type))

  /**
   * Creates the write that follows or unfollows a person. The request only switches between the two, so a second tap on the same button
   * would undo the first. `then` returns the promise of the reload, so that such a tap is ignored until the list has reloaded.
   */
  function useSwitch(verb: '关注' | '取消关注', question: DialogTexts) {
    return useWrite((other: Seller) => switchFollow(other, verb === '关注'), {
      ask: { title: '我的关注', ...question },
      ok: isDone,
      done: `${verb}成功`,
      failed: `${verb}失败`,
      then: relations.reload,
    })
  }
  return { relations, useSwitch }
}
