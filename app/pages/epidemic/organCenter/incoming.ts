import type { RecordPage } from '@kit/data'
import type { StatusResponse } from '@proto/plague'
import { handling, reporter, reportType, vaccinationState } from '@codes/plague'
import { replyOf } from '@kit/data'
import { plaguePromiseClient } from '@packages/tavlo-core-app/clients'
import { YqInoculationDetailReq, YqReportLogReq } from '@proto/plague'
import { itsReply } from '../replies'
import { ownArea } from '../user'

export type FindIncoming<Row> = (page: { curPage: number, areaCode: string }) => Promise<{ toObject: () => RecordPage<Row> }>

const pageSize = 20
const open = { pageSize, nowState: handling.open }

/* What waits for the village head. */

export const findReturns = (page: object) => plaguePromiseClient.findYqReportLogNativePage(YqReportLogReq.from({ ...page, ...open, reportType: reportType.return }))
export const findLeaves = (page: object) => plaguePromiseClient.findYqReportLogNativePage(YqReportLogReq.from({ ...page, ...open, reportType: reportType.leave }))

export function findVisits(page: object) {
  return plaguePromiseClient.findYqVisitPage(YqReportLogReq.from({ ...page, ...open, reportType: reportType.return, identityType: reporter.visitor, type: 1 }))
}

export function findVaccinations(page: object) {
  return plaguePromiseClient.findYqInoculationDetailPage(YqInoculationDetailReq.from({ ...page, pageSize: 10, inoculationState: vaccinationState.reported }))
}

/** The reply to what the village head does with a report. When it was lost, it has been done if the report waits no longer: nobody is counted twice. */
export function handled<Row>(call: Promise<StatusResponse>, find: FindIncoming<Row>, isIt: (row: Row) => boolean) {
  return replyOf(call, async () => {
    for (let [curPage, seen] = [1, 0]; ; curPage++) {
      const { resultsList, recordCount = 0 } = (await find({ curPage, areaCode: ownArea() })).toObject()
      seen += resultsList.length
      if (resultsList.some(isIt))
        return undefined
      if (!resultsList.length || seen >= (recordCount || Infinity))
        return itsReply()
    }
  })
}
