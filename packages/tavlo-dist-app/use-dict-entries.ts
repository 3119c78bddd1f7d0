import { useOptions } from '@kit/forms'
import { DictTypePk } from '@proto/dict'
import { dictClient } from './clients'

/** A dictionary of the dictionary service, which is another source than the register's: `useDictEntries('test_village', '全部')`. */
export function useDictEntries(typeCode: string, first?: string) {
  return useOptions(async () => {
    const reply = await dictClient.findDictEntryList(new DictTypePk().setTypeCode(typeCode))
    return reply.toObject().dictEntryList.map(({ dictCode, dictName }) => ({ value: dictCode, label: dictName }))
  }, first, { lasting: true })
}
