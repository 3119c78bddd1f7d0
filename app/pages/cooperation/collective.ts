import type { ChartOption } from '@kit/charts'
import { ring } from '@kit/charts'
import { qeltPromiseClient } from '@packages/tavlo-core-app/clients'
import { ownIdCard } from '@packages/tavlo-oauth-app/get-user-auth'
import { NOT_FOUND } from '@packages/tavlo-oauth-app/msg-status'
import { VillageSummaryReq } from '@proto/collective'
import { StringValue } from '@proto/types'

/** Undefined where there is no such record. A village without a cooperative comes with an empty id. */
async function about<Plain>(id: string, find: (id: StringValue) => Promise<{ toObject: () => Plain }>) {
  try {
    return id ? (await find(StringValue.of(id))).toObject() : undefined
  }
  catch (error) {
    if ((error as { code?: number }).code !== NOT_FOUND)
      throw error
  }
}

export async function findCooperative(collectiveId: string) {
  const cooperative = await about(collectiveId, id => qeltPromiseClient.findCollectiveEconomyById(id))
  return cooperative?.collectiveId || cooperative?.collectiveName ? cooperative : undefined
}

export async function findHolding(shareId: string) {
  const holding = await about(shareId, id => qeltPromiseClient.findCollectiveShareById(id))
  return holding?.shareId || holding?.idCard ? holding : undefined
}

/** Nobody is asked without an identity number: a search by nothing could find another's shares. */
export async function findOwnHolding() {
  const holding = await about(await ownIdCard(), idCard => qeltPromiseClient.findCollectiveShareByModel(idCard))
  return holding?.idCard ? holding : undefined
}

export async function findTotals(collectiveId: string) {
  return (await about(collectiveId, id => qeltPromiseClient.findOneVillageMessage(id)))?.resultList ?? []
}

/** How the shares divide into their kinds, as a ring. */
export async function findRatioChart(collectiveId: string): Promise<ChartOption> {
  const kinds = (await about(collectiveId, id => qeltPromiseClient.findShareRatio(id)))?.resultList ?? []
  const chart = ring(kinds.map(({ shareName, shareRatio }) => ({ name: shareName, value: shareRatio })), { unit: '%' })
  return { ...chart, color: ['#5B8FF9', '#5AD8A6', '#C25EC4'], tooltip: { ...chart.tooltip, formatter: '{b0}: {c0}%' } }
}

export async function findSummary() {
  return (await qeltPromiseClient.findVillageSummary(new VillageSummaryReq())).getSummary()
}

/** "2020-01-01至2025-12-31" of the stored "2020-01-01&2025-12-31". */
export const periodText = (date: string) => date && date !== '&' ? date.replace('&', '至') : '-'
