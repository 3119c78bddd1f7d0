/*
 * Checks how `requestOf` turns a loaded record into the request that saves it, first untouched and
 * then after several calls of `apply`.
 */
import { UpdateBonusRes } from '@proto/nbapp'
import { expect, it } from 'vitest'
import { apply, changeFrom, requestOf } from './correction'

function loaded() {
  // The previous value of `gdChangeIntoArea` is left out on purpose of the first test, which
  // expects `changeInto` to be "".
  const figures = { gdSubsidyArea: '9', bonusMoney: '603', gdConfirmArea: '8', historyGdConfirmArea: '7', gdChangeIntoArea: '1', historyGdChangeOutArea: '3', gdNoOther: '0' }
  return { ...UpdateBonusRes.from({ ...figures, appDetail: 'A1' }).toObject(), changes: {} }
}

it('sends a record without the subsidised area and the amount, because the service calculates them', () => {
  expect(requestOf(loaded()).toObject())
    .toMatchObject({ appDetail: 'A1', gdConfirmArea: '8', changeSubsidy: '7', changeInto: '', changeOut: '3', gdNoOther: '0', gdSubsidyArea: '', bonusMoney: '', intoName: '' })
})

it('sends each changed figure with its previous value, and with the reason for the change or the other party of the land transfer', () => {
  const correction = loaded()
  apply(correction, 'gdConfirmArea', changeFrom('9'))
  // The second change moves "9" into the history field, so `changeSubsidy` is "9" and neither the
  // loaded "8" nor "7". Its reason also replaces the default one.
  apply(correction, 'gdConfirmArea', { ...changeFrom('10'), reason: '面积登记有误' })
  apply(correction, 'gdChangeIntoArea', { ...changeFrom('2'), name: '王五', card: '1', areaCode: '990121' })
  apply(correction, 'gdChangeOutArea', { ...changeFrom('4'), name: '赵六' })
  expect(requestOf(correction).toObject()).toMatchObject({
    gdConfirmArea: '10',
    changeSubsidy: '9',
    subsidyRemark: '面积登记有误',
    gdChangeIntoArea: '2',
    changeInto: '1',
    intoName: '王五',
    intoAreaCode: '990121',
    outName: '赵六',
    outCard: '',
  })
})
