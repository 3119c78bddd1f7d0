import { useLoaded } from '@kit/data'
import { DictTypePk } from '@proto/dict'
import { dictClient } from './clients'

/** Loads the product categories, which have two levels. */
export function useCategories() {
  const loaded = useLoaded(() => dictClient.findEnableLeafLayDict(DictTypePk.from({ typeCode: 'dict_goods_category' })), { lasting: true })
  /** The options below a category. Those of the first level are below "". */
  const below = (parentId: string) => (loaded.data?.dictLayEntryList ?? [])
    .filter(entry => entry.parentId === parentId)
    .map(({ dictId, dictName }) => ({ value: dictId, label: dictName }))
  return { loaded, below }
}
