import { useLoaded } from '@kit/data'
import { onShow } from '@kit/pages'
import { plaguePromiseClient } from '@packages/tavlo-core-app/clients'
import { YqDataTotalReq } from '@proto/plague'
import { ownArea } from '../user'

/** The number of reports of each kind that the village head has not handled yet. */
export function useTodos() {
  const todos = useLoaded(async () => (await plaguePromiseClient.findReportList(YqDataTotalReq.from({ areaCode: ownArea() }))).toObject().resultsList)
  onShow(todos.reload)
  return todos
}
