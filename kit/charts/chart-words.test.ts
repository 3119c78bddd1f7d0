/*
 * Checks the words for a ring, for horizontal bars and for two lines.
 */
import { expect, it } from 'vitest'
import { bars, lines, ring } from '.'
import { chartWords } from './chart-words'

const names = ['小麦', '玉米']

// A value of 0 must stay 0, while null becomes "无".
it.each([
  [ring([{ name: '小麦', value: 3 }, { name: '玉米', value: 0 }]), '小麦3，玉米0'],
  [bars(names, [{ name: '面积', values: [3, 5] }], { lying: true }), '小麦3，玉米5'],
  [lines(names, [{ name: '东坡村', values: [3, null] }, { name: '石桥村', values: [1, 2] }]), '东坡村：小麦3，玉米无；石桥村：小麦1，玉米2'],
])('describes a chart in words for screen readers', (option, words) => expect(chartWords(option)).toBe(words))
