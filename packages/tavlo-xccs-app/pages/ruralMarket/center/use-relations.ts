import type { Seller } from '../relations'
import { isDone } from '@kit/replies'
import { useLoaded } from '@kit/use-loaded'
import { useWrite } from '@kit/use-write'
import { XccsPeopleRelationshipReq } from '@proto/xccs'
import { XccsAppPromiseClient } from '../../../clients'
import { switchFollow } from '../relations'

/** Whom the user follows, who follows him or, without a type, whom he has blocked. */
export function useRelations(type?: 'follow' | 'fans') {
  const relations = useLoaded(async () =>
    (await XccsAppPromiseClient.findXccsPeopleRelationshipList(XccsPeopleRelationshipReq.from({ type }))).toObject().resultsList)

  /** The request only switches: it stays locked until the list shows the new state. */
  function useSwitch(verb: string, message: string) {
    return useWrite((other: Seller) => switchFollow(other), {
      ask: { title: '我的关注', message },
      ok: isDone,
      done: `${verb}成功`,
      failed: `${verb}失败`,
      then: relations.reload,
    })
  }
  return { relations, useSwitch }
}
