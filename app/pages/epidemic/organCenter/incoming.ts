import type { RecordPage } from '@kit/data'
import type { StatusResponse } from '@proto/plague'
import { handling, reporter, reportType, vaccinationState } from '@codes/plague'
import { askRefresh, startDeadline, stop } from '@kit/data'
import { plaguePromiseClient } from '@packages/tavlo-core-app/clients'
import { areaCode } from '@packages/tavlo-oauth-app/area-code'
import { YqInoculationDetailReq, YqReportLogReq } from '@proto/plague'

export type FindIncoming<Row> = (page: {
  curPage: number
  areaCode: string
  pageSize?: number
}) => Promise<{ toObject: () => RecordPage<Row> }>

const pageSize = 20
const open = { pageSize, nowState: handling.open }

/* The following functions load reports that the village head has not handled yet. */

export function findReturns(page: object) {
  return plaguePromiseClient.findYqReportLogNativePage(
    YqReportLogReq.from({ ...open, ...page, reportType: reportType.return }),
  )
}
export function findLeaves(page: object) {
  return plaguePromiseClient.findYqReportLogNativePage(
    YqReportLogReq.from({ ...open, ...page, reportType: reportType.leave }),
  )
}

export function findVisits(page: object) {
  return plaguePromiseClient.findYqVisitPage(
    YqReportLogReq.from({ ...open, ...page, reportType: reportType.return, identityType: reporter.visitor, type: 1 }),
  )
}

export function findVaccinations(page: object) {
  return plaguePromiseClient.findYqInoculationDetailPage(
    YqInoculationDetailReq.from({ ...page, pageSize: 10, inoculationState: vaccinationState.reported }),
  )
}

async function isWaiting(id: string, find: FindIncoming<{ logId: string }>) {
  const isLate = startDeadline()
  const known = new Set<string>()
  for (let curPage = 1; ; curPage++) {
    const { resultsList, recordCount = 0 } = (await find({ curPage, pageSize: 500, areaCode: areaCode() })).toObject()
    if (isLate())
      stop()
    const knownBefore = known.size
    resultsList.forEach(({ logId }) => known.add(logId))
    if (known.has(id))
      return true
    // Some services return `recordCount` only with the first page: then a page without new rows is the end.
    if (known.size === knownBefore || known.size >= (recordCount || Infinity))
      return false
  }
}

/**
 * Calls `count`, which adds the people of a report to today's figures. A second call would add them twice, so this
 * first checks that the list loaded by `find` still contains the report. Handled reports are no longer in that list.
 */
export async function countOnce(
  id: string,
  find: FindIncoming<{ logId: string }>,
  count: () => Promise<StatusResponse>,
) {
  const isOpen = await isWaiting(id, find).catch(() => stop('未能加载最新内容，请稍后重试'))
  if (!isOpen) {
    askRefresh()
    stop('该上报已处理')
  }
  return count()
}
