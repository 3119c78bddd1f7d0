import type { DialogTexts } from '@kit/messages'
import type { XccsPeopleRelationshipDto } from '@proto/xccs'
import { isDone, useLoaded, useWrite } from '@kit/data'
import { findRelations, switchFollow } from '../relations'

type Relation = XccsPeopleRelationshipDto.AsObject

/** Loads the sellers that the user follows, the user's fans or, without a type, the blocked sellers. */
export function useRelations(type?: 'follow' | 'fans') {
  const relations = useLoaded(() => findRelations(type))
  const otherOf = (row: Relation) =>
    type === 'fans' ? { productUserId: row.userId, productUserName: row.userName } : row

  /**
   * Creates the write that follows or unfollows a person. The request only switches between the two, so a second tap on
   * the same button would undo the first. `then` returns the promise of the reload, so that such a tap is ignored until
   * the list has reloaded.
   */
  function useSwitch(verb: '关注' | '取消关注', question: DialogTexts) {
    return useWrite((row: Relation) => switchFollow(otherOf(row), verb === '关注'), {
      // The user may have followed or unfollowed the person on another phone.
      shared: true,
      // Names the person, because on a slow connection the question may open after the user has tapped another one.
      ask: row => ({ title: '我的关注', ...question, message: `${otherOf(row).productUserName}\n${question.message}` }),
      ok: isDone,
      done: `${verb}成功`,
      failed: `${verb}失败`,
      then: relations.reload,
    })
  }
  return { relations, useSwitch }
}
