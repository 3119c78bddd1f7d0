import { useLoaded } from '@kit/data'
import { DictTypePk } from '@proto/dict'
import { dictClient } from './clients'

/** The two levels of goods categories. */
export function useCategories() {
  const loaded = useLoaded(() => dictClient.findEnableLeafLayDict(DictTypePk.from({ typeCode: 'dict_goods_category' })), { lasting: true })
  /** The options under a category; under "" those of the first level. */
  const below = (parentId: string) => (loaded.data?.dictLayEntryList ?? [])
    .filter(entry => entry.parentId === parentId)
    .map(({ dictId, dictName }) => ({ value: dictId, label: dictName }))
  return { loaded, below }
}
