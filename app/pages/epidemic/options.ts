import { useOptions } from '@kit/forms'
import { plaguePromiseClient } from '@packages/tavlo-core-app/clients'
import { YqEnumsReq } from '@proto/plague'

/** One of the option lists that the service keeps, from the entry at `start` up to the one before `end`. */
export function useOptionList(enumsName: string, start?: number, end?: number) {
  return useOptions(async () => (await plaguePromiseClient.findEnumsList(YqEnumsReq.from({ enumsName }))).toObject().resultsList.slice(start, end), undefined, { lasting: true })
}
