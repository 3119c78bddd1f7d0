import { reader, unread } from '@codes/plague'
import { askRefresh, unlessEmpty, useLoaded } from '@kit/data'
import { pages, usePage } from '@kit/pages'
import { plaguePromiseClient } from '@packages/tavlo-core-app/clients'
import { usePermitStore } from '@packages/tavlo-oauth-app/stores/permit'
import { ReportDetail } from '@proto/plague'

/** Loads a report of a return, a leave or a visit. */
export const findLog = async (request: ReportDetail) => unlessEmpty(await plaguePromiseClient.findYqReportLogById(request))

/** Loads the report with the id in the page's address. This marks an unread report as read, so the list from which the user has opened it reloads. */
export function useReport<Report>(find: (request: ReportDetail) => Promise<Report | undefined>) {
  const { id = '', type, reportState } = usePage().query

  const report = useLoaded(async () => {
    const found = await find(ReportDetail.from({ logId: id, type: type ? reader.village : reader.reporter }))
    if (reportState === String(unread))
      askRefresh()
    return found
  })

  /** Village heads can handle a report only if they have opened it from the page "我的村", not from the list of their own reports. */
  const mayHandle = usePermitStore().effectiveRole === 'villagehead' && !!pages.below?.route.includes('organCenter')
  return { id, report, mayHandle }
}
