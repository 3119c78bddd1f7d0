import { reader, unread } from '@codes/plague'
import { pages, usePage } from '@kit/pages'
import { askRefresh } from '@kit/refresh-flag'
import { useLoaded } from '@kit/use-loaded'
import { usePermitStore } from '@packages/tavlo-oauth-app/stores/permit'
import { ReportDetail } from '@proto/plague'

/** The report that the page's address names. One that was unread has lost its mark, so its list loads again. */
export function useReport<Reply>(find: (request: ReportDetail) => Promise<Reply>) {
  const { id = '', type, reportState } = usePage().query

  const report = useLoaded(async () => {
    const reply = await find(ReportDetail.from({ logId: id, type: type ? reader.village : reader.reporter }))
    if (reportState === String(unread))
      askRefresh()
    return reply
  })

  /** The village head handles reports from his centre, not from among his own. */
  const mayHandle = usePermitStore().effectiveRole === 'villagehead' && !!pages.below?.route.includes('organCenter')
  return { id, report, mayHandle }
}
