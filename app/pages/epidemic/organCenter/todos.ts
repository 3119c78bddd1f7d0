import { useLoaded } from '@kit/data'
import { onShow } from '@kit/pages'
import { plaguePromiseClient } from '@packages/tavlo-core-app/clients'
import { areaCode } from '@packages/tavlo-oauth-app/area-code'
import { YqDataTotalReq } from '@proto/plague'

/** The number of reports of each kind that the village head has not handled yet. */
export function useTodos() {
  const todos = useLoaded(async () =>
    (await plaguePromiseClient.findReportList(YqDataTotalReq.from({ areaCode: areaCode() }))).toObject().resultsList,
  )
  onShow(todos.reload)
  return todos
}
