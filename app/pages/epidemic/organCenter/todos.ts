import { useLoaded } from '@kit/data'
import { onShow } from '@kit/pages'
import { plaguePromiseClient } from '@packages/tavlo-core-app/clients'
import { YqDataTotalReq } from '@proto/plague'
import { ownArea } from '../user'

/** How many reports of each kind wait for the village head. */
export function useTodos() {
  const todos = useLoaded(async () => (await plaguePromiseClient.findReportList(YqDataTotalReq.from({ areaCode: ownArea() }))).toObject().resultsList)
  onShow(todos.reload)
  return todos
}
