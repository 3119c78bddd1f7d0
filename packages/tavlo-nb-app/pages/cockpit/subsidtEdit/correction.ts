import type { UpdateBonusRes } from '@proto/nbapp'
import { SaveBonusReq } from '@proto/nbapp'

/** The three figures that are changed with an explanation, each with the field that keeps its value before the last change. */
export const explained = {
  gdConfirmArea: 'historyGdConfirmArea',
  gdChangeIntoArea: 'historyGdChangeIntoArea',
  gdChangeOutArea: 'historyGdChangeOutArea',
} as const

export type Explained = keyof typeof explained

/** A new figure, with its reason or with the other party of a transfer. */
export interface Change { value: string, reason: string, name: string, card: string, areaCode: string, areaName: string }

export type Correction = UpdateBonusRes.AsObject & { changes: Partial<Record<Explained, Change>> }

export const changeFrom = (value: string): Change => ({ value, reason: '其他', name: '', card: '', areaCode: '', areaName: '' })

export function apply(correction: Correction, figure: Explained, change: Change) {
  correction[explained[figure]] = correction[figure]
  correction[figure] = change.value
  correction.changes[figure] = { ...change }
}

/** The service works out area and money by itself. */
export function requestOf({ changes, gdSubsidyArea: _area, bonusMoney: _money, ...figures }: Correction) {
  const { gdConfirmArea: confirmed, gdChangeIntoArea: into, gdChangeOutArea: out } = changes
  return SaveBonusReq.from({
    ...figures,
    changeSubsidy: figures.historyGdConfirmArea,
    subsidyRemark: confirmed?.reason,
    changeInto: figures.historyGdChangeIntoArea,
    intoName: into?.name,
    intoCard: into?.card,
    intoAreaCode: into?.areaCode,
    changeOut: figures.historyGdChangeOutArea,
    outName: out?.name,
    outCard: out?.card,
    outAreaCode: out?.areaCode,
  })
}
