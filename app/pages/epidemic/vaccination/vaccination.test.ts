/*
 * Checks how a stored vaccination becomes a report, and which fields of a report are sent. The
 * first test runs each record through `fromDetail` and passes the result to `confirmText` and
 * `obstacleOf`; the second calls `toSend` directly.
 */
import { YqInoculationDetailDto } from '@proto/plague'
import { expect, it } from 'vitest'
import { blankReport, confirmText, fromDetail, obstacleOf, toSend } from './vaccination'

// The record's `inoculationTimes` becomes the report's `inoculationResult`. In the third row, dose
// 3 of 2 therefore gives an error, and the button still says unfinished because 3 is not equal to
// 2.
it.each([
  [{ isInoculation: 1, inoculationTimes: 3, allInoculationTimes: 3, picUrl: 'p' }, '添加到已完成接种', false],
  [{ isInoculation: 1, inoculationTimes: 2, allInoculationTimes: 3, picUrl: 'p' }, '添加到已接种未完成', false],
  [{ isInoculation: 1, inoculationTimes: 3, allInoculationTimes: 2, picUrl: 'p' }, '添加到已接种未完成', '数据填写有误，请重新核对'],
  [{ isInoculation: 1, inoculationTimes: 1, allInoculationTimes: 1 }, '添加到已完成接种', false],
  [{ inoculationTimes: 4 }, '添加到有禁忌症', false],
  [{ inoculationTimes: 5 }, '添加到尚未安排', false],
])('for the stored vaccination %o, shows the button "%s" and the error: %s', (detail, button, obstacle) => {
  const report = fromDetail(YqInoculationDetailDto.from(detail).toObject())
  expect([confirmText(report), obstacleOf(report)]).toEqual([button, obstacle])
})

it('sends the number of doses and the picture only for a vaccinated person, and the remark only for others', () => {
  // Every optional field is filled in, so a field that `toSend` fails to drop would make `toEqual`
  // fail.
  const both = { ...blankReport, idCard: 'n', inoculationTimes: 2, remark: 'r', picUrl: 'p' }
  expect(toSend({ ...both, inoculationResult: 5 })).toEqual({ idCard: 'n', inoculationState: 1, isInoculation: 0, inoculationResult: 5, remark: 'r' })
  expect(toSend({ ...both, isInoculation: 1, inoculationResult: 1 }))
    .toEqual({ idCard: 'n', inoculationState: 1, isInoculation: 1, inoculationResult: 1, inoculationTimes: 2, picUrl: 'p' })
})
