import { useOptions } from '@kit/forms'
import { plaguePromiseClient } from '@packages/tavlo-core-app/clients'
import { YqEnumsReq } from '@proto/plague'

/** Loads one of the service's option lists. `start` and `end` select a part of it, as in `slice`. */
export function useOptionList(enumsName: string, start?: number, end?: number) {
  return useOptions(async () => {
    const reply = await plaguePromiseClient.findEnumsList(YqEnumsReq.from({ enumsName }))
    return reply.toObject().resultsList.slice(start, end)
  }, undefined, { lasting: true })
}
