import { reader, unread } from '@codes/plague'
import { askRefresh, unlessEmpty, useLoaded } from '@kit/data'
import { pages, usePage } from '@kit/pages'
import { plaguePromiseClient } from '@packages/tavlo-core-app/clients'
import { usePermitStore } from '@packages/tavlo-oauth-app/stores/permit'
import { ReportDetail } from '@proto/plague'

/** Loads a report about people who return to the village, leave it or visit it. */
export async function findLog(request: ReportDetail) {
  return unlessEmpty(await plaguePromiseClient.findYqReportLogById(request))
}

/**
 * Loads the report with the id in the page's address. The service then marks an unread report as read, so the list from
 * which the user has opened the report reloads.
 */
export function useReport<Report>(find: (request: ReportDetail) => Promise<Report | undefined>) {
  const { id = '', type, reportState } = usePage().query

  const report = useLoaded(async () => {
    const found = await find(ReportDetail.from({ logId: id, type: type ? reader.village : reader.reporter }))
    if (reportState === String(unread))
      askRefresh()
    return found
  })

  /**
   * Whether the page shows a button to handle the report. Only a village head sees it, and only after opening the
   * report from a list of the village's reports: these lists are in the folder `organCenter`.
   */
  const mayHandle = usePermitStore().effectiveRole === 'villagehead' && !!pages.below?.route.includes('organCenter')
  return { id, report, mayHandle }
}
