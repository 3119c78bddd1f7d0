/*
 * Checks that only texts made up entirely of filler words, zeros, punctuation and spaces become
 * "", while others return untrimmed.
 */
import { expect, it } from 'vitest'
import { householdNumber } from './household-number'

it.each(['无', '暂无', '（不详）', '没有户号', '户号不详', '0', '0000', '０', '/', '--', ' ', ''])('takes "%s" for no household number', (text) => {
  expect(householdNumber(text)).toBe('')
})

it.each(['100201001', '10', '0-1', '十二号', '甲', '张无忌家', '户号12', ' 12 '])('takes "%s" for a household number', (text) => {
  expect(householdNumber(text)).toBe(text)
})
