/*
 * Runs each form rule's validator over texts that it must accept and texts that it must refuse.
 * Both lists are filtered down to the texts judged wrongly and compared with an empty list, so a
 * failure names those texts.
 */
import type { FieldRule } from 'vant'
import { expect, it } from 'vitest'
import { amount, chinese, digits, idCard, mobile, range } from './rules'

function passes({ validator }: FieldRule, text: string) {
  // A message or a promise would count as a pass too, because `filter` only looks at whether the
  // result is truthy.
  return validator!(text, {})
}

// The old form has 15 digits with a two-digit year: `110105491331002` fails by its month 13,
// `11010549123100` by having 14 digits.
it.each<[string, FieldRule, string[], string[]]>([
  ['mobile', mobile(), ['', '13800138000', '16612345678'], ['12345678901', '1380013800', '138001380001', ' 13800138000']],
  ['idCard', idCard(), ['11010519491231002X', '11010519491231002x', '440524188001010014'], [
    '110105194912310021', // wrong check digit
    '110105194902310026', // 31 February
    '110105299901010014', // not yet born
    '110105491231002',
  ]],
  ['idCard, old form too', idCard(undefined, { old: true }), ['110105491231002', '11010519491231002X'], ['110105491331002', '11010549123100']],
  ['amount', amount(), ['0', '12', '12.5', '0.05'], ['12.555', '-1', '1.', '.5', '1e3', '1,000']],
  ['digits', digits(), ['007'], ['1.5', '-1', '１２']],
  ['range', range(0, 100), ['0', '100', '99.9'], ['-1', '100.1', 'abc']],
  ['chinese', chinese(), ['王小明', '阿依古丽·买买提', '𠮷田'], ['王 明', 'Wang', '·王', '王·']],
])('%s', (_, rule, right, wrong) => {
  expect(right.filter(text => !passes(rule, text))).toEqual([])
  expect(wrong.filter(text => passes(rule, text))).toEqual([])
})
