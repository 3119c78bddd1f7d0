import { useOptions } from '@kit/forms'
import { DictTypePk } from '@proto/dict'
import { dictClient } from './clients'

/**
 * Loads a dictionary of the dictionary service: `useDictEntries('test_village', '全部')`. "全部" is an additional first
 * option with the value "". For a dictionary of the villagers' register, use `useDictionary` of tavlo-core-app.
 */
export function useDictEntries(typeCode: string, first?: string) {
  return useOptions(async () => {
    const reply = await dictClient.findDictEntryList(DictTypePk.from({ typeCode }))
    return reply.toObject().dictEntryList.map(({ dictCode, dictName }) => ({ value: dictCode, label: dictName }))
  }, first, { lasting: true })
}
