import type { UpdateBonusRes } from '@proto/nbapp'
import { SaveBonusReq } from '@proto/nbapp'

/** The three figures that need an explanation when changed, each with the field that holds its previous value. */
export const explained = {
  gdConfirmArea: 'historyGdConfirmArea',
  gdChangeIntoArea: 'historyGdChangeIntoArea',
  gdChangeOutArea: 'historyGdChangeOutArea',
} as const

export type Explained = keyof typeof explained

/**
 * A change of one of these figures. For the confirmed area it contains the `reason`, for a transfer of land the other
 * party (`name`, `card`, `areaCode`).
 */
export interface Change {
  value: string
  reason: string
  name: string
  card: string
  areaCode: string
  areaName: string
}

export type Correction = UpdateBonusRes.AsObject & { changes: Partial<Record<Explained, Change>> }

export function changeFrom(value: string): Change {
  return { value, reason: '其他', name: '', card: '', areaCode: '', areaName: '' }
}

export function apply(correction: Correction, figure: Explained, change: Change) {
  correction[explained[figure]] = correction[figure]
  correction[figure] = change.value
  correction.changes[figure] = { ...change }
}

/** Creates the request that saves a correction, without subsidised area and amount: the service calculates them. */
export function requestOf({
  changes,
  gdSubsidyArea: _area,
  bonusMoney: _money,
  piclistList: _pictures,
  ...record
}: Correction) {
  const {
    historyGdConfirmArea: changeSubsidy,
    historyGdChangeIntoArea: changeInto,
    historyGdChangeOutArea: changeOut,
    ...figures
  } = record
  const { gdConfirmArea: confirmed, gdChangeIntoArea: into, gdChangeOutArea: out } = changes
  return SaveBonusReq.from({
    ...figures,
    changeSubsidy,
    subsidyRemark: confirmed?.reason,
    changeInto,
    intoName: into?.name,
    intoCard: into?.card,
    intoAreaCode: into?.areaCode,
    changeOut,
    outName: out?.name,
    outCard: out?.card,
    outAreaCode: out?.areaCode,
  })
}
