import { findIfLost, useBatchDelete, useLoaded } from '@kit/data'
import { Int32Value } from '@proto/types'
import { XccsUserProductHistoryKeyList } from '@proto/xccs'
import { XccsAppPromiseClient } from '../../../clients'
import { isDeleted } from '../../../goods'
import { findGoods } from '../find-goods'

/**
 * Loads the goods that the user has viewed, recommended or marked as favourites (收藏), depending on `type`. `batch`
 * removes several goods from this list.
 */
export function useHistory(type?: string) {
  const goods = useLoaded(async () => type ? findGoods(type) : [])
  const batch = useBatchDelete(
    () => goods.data?.map(item => item.historyId) ?? [],
    (ids: string[]) => {
      const keys = ids.map(historyId => ({ historyId }))
      const request = XccsUserProductHistoryKeyList.from({ xccsUserProductHistoryKeyList: keys })
      return findIfLost(XccsAppPromiseClient.batchDeleteXccsUserProductHistory(request), async () => {
        const isListed = (await findGoods(type!)).some(item => ids.includes(item.historyId))
        return isListed ? undefined : Int32Value.from({ value: 1 })
      })
    },
    { ok: isDeleted, done: '删除成功！', failed: '删除失败！', then: goods.reload },
  )
  return { goods, batch }
}
