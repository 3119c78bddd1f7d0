import type { ChartOption } from '@kit/charts'
import { ring } from '@kit/charts'
import { qeltPromiseClient } from '@packages/tavlo-core-app/clients'
import { ownIdCard } from '@packages/tavlo-oauth-app/get-user-auth'
import { NOT_FOUND } from '@packages/tavlo-oauth-app/msg-status'
import { VillageSummaryReq } from '@proto/collective'
import { StringValue } from '@proto/types'

/**
 * Returns the record that `find` loads for this id. Returns undefined if there is no such record, or if the id is
 * empty, as for a village without a cooperative.
 */
async function findIfExists<Plain>(id: string, find: (id: StringValue) => Promise<{ toObject: () => Plain }>) {
  try {
    return id ? (await find(StringValue.of(id))).toObject() : undefined
  }
  catch (error) {
    if ((error as { code?: number }).code !== NOT_FOUND)
      throw error
  }
}

export async function findCooperative(collectiveId: string) {
  const cooperative = await findIfExists(collectiveId, id => qeltPromiseClient.findCollectiveEconomyById(id))
  return cooperative?.collectiveId || cooperative?.collectiveName ? cooperative : undefined
}

export async function findHolding(shareId: string) {
  const holding = await findIfExists(shareId, id => qeltPromiseClient.findCollectiveShareById(id))
  return holding?.shareId || holding?.idCard ? holding : undefined
}

/**
 * The user's own shares. Without an identity number this sends no request, because an empty number could find the
 * shares of somebody else.
 */
export async function findOwnHolding() {
  const holding = await findIfExists(await ownIdCard(), idCard => qeltPromiseClient.findCollectiveShareByModel(idCard))
  return holding?.idCard ? holding : undefined
}

export async function findTotals(collectiveId: string) {
  return (await findIfExists(collectiveId, id => qeltPromiseClient.findOneVillageMessage(id)))?.resultList ?? []
}

/** A ring chart with the percentage of each kind of share in the cooperative. */
export async function findRatioChart(collectiveId: string): Promise<ChartOption> {
  const kinds = (await findIfExists(collectiveId, id => qeltPromiseClient.findShareRatio(id)))?.resultList ?? []
  const chart = ring(kinds.map(({ shareName, shareRatio }) => ({ name: shareName, value: shareRatio })), { unit: '%' })
  return { ...chart, color: ['#5B8FF9', '#5AD8A6', '#C25EC4'], tooltip: { ...chart.tooltip, formatter: '{b0}: {c0}%' } }
}

export async function findSummary() {
  return (await qeltPromiseClient.findVillageSummary(new VillageSummaryReq())).getSummary()
}

/** Turns the stored "2020-01-01&2025-12-31" into "2020-01-01至2025-12-31". */
export const periodText = (date: string) => date && date !== '&' ? date.replace('&', '至') : '-'
