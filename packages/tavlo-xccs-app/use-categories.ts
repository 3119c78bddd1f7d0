import { useLoaded } from '@kit/data'
import { DictTypePk } from '@proto/dict'
import { dictClient } from './clients'

/** Loads the product categories, which have two levels. */
export function useCategories() {
  const loaded = useLoaded(
    () => dictClient.findEnableLeafLayDict(DictTypePk.from({ typeCode: 'dict_goods_category' })),
    { lasting: true },
  )
  /** The categories below `parentId`, as options. For the first level `parentId` is "". */
  const below = (parentId: string) => (loaded.data?.dictLayEntryList ?? [])
    .filter(entry => entry.parentId === parentId)
    .map(({ dictId, dictName }) => ({ value: dictId, label: dictName }))
  return { loaded, below }
}
