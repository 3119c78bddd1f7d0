import { useOptions } from '@kit/use-options'
import { plaguePromiseClient } from '@packages/tavlo-core-app/clients'
import { YqEnumsReq } from '@proto/plague'

export const optionsOf = (texts: Record<string, string>) => Object.entries(texts).map(([value, label]) => ({ value, label }))

/** One of the option lists that the service keeps, from the entry at `start` up to the one before `end`. */
export function useOptionList(enumsName: string, start?: number, end?: number) {
  return useOptions(async () => (await plaguePromiseClient.findEnumsList(YqEnumsReq.from({ enumsName }))).toObject().resultsList.slice(start, end))
}
