import { reader, unread } from '@codes/plague'
import { askRefresh, unlessEmpty, useLoaded } from '@kit/data'
import { pages, usePage } from '@kit/pages'
import { plaguePromiseClient } from '@packages/tavlo-core-app/clients'
import { usePermitStore } from '@packages/tavlo-oauth-app/stores/permit'
import { ReportDetail } from '@proto/plague'

/** A report of a return, a leave or a visit. */
export const findLog = async (request: ReportDetail) => unlessEmpty(await plaguePromiseClient.findYqReportLogById(request))

/** The report that the page's address names. One that was unread has lost its mark, so its list loads again. */
export function useReport<Report>(find: (request: ReportDetail) => Promise<Report | undefined>) {
  const { id = '', type, reportState } = usePage().query

  const report = useLoaded(async () => {
    const found = await find(ReportDetail.from({ logId: id, type: type ? reader.village : reader.reporter }))
    if (reportState === String(unread))
      askRefresh()
    return found
  })

  /** The village head handles reports from his centre, not from among his own. */
  const mayHandle = usePermitStore().effectiveRole === 'villagehead' && !!pages.below?.route.includes('organCenter')
  return { id, report, mayHandle }
}
