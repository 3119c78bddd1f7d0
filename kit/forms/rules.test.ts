/*
 * Calls the rules' validators directly, without a form, on texts that each rule must accept or
 * refuse. Bank card numbers have a table of their own, because there several rules apply in turn
 * and the first one that fails supplies the message.
 */
import type { FieldRule } from 'vant'
import { expect, it } from 'vitest'
import { amount, bankCard, chinese, decimal, digits, idCard, mobile, range, wholeNumber } from './rules'

/**
 * Works only for rules built by `check`, which have a validator; `required` has none.
 */
function passes({ validator }: FieldRule, text: string) {
  return validator!(text, {})
}

// The number 110105491231002 stands in both idCard rows: refused by default, accepted with `old`.
it.each<[string, FieldRule, string[], string[]]>([
  ['mobile', mobile(), ['', '13800138000', '16612345678'], ['12345678901', '1380013800', '138001380001', ' 13800138000']],
  ['idCard', idCard(), ['11010519491231002X', '11010519491231002x', '440524188001010014'], [
    '110105194912310021', // wrong check digit
    '110105194902310026', // 31 February
    '110105299901010014', // not yet born
    '110105491231002',
  ]],
  ['idCard with the old 15 digits', idCard(undefined, { old: true }), ['110105491231002', '11010519491231002X'], ['110105491331002', '11010549123100']],
  ['amount', amount(), ['0', '12', '12.5', '0.05'], ['12.555', '-1', '1.', '.5', '1e3', '1,000']],
  ['digits', digits(), ['007'], ['1.5', '-1', '１２']],
  ['decimal', decimal(), ['0', '3.1416'], ['-1', '1.', '1e3']],
  ['wholeNumber', wholeNumber(), ['1', '120'], ['0', '00', '1.5', '-1']],
  ['range', range(0, 100), ['0', '100', '99.9'], ['-1', '100.1', 'abc']],
  ['chinese', chinese(), ['王小明', '阿依古丽·买买提', '𠮷田'], ['王 明', 'Wang', '·王', '王·']],
])('%s accepts valid texts and rejects invalid ones', (_, rule, right, wrong) => {
  // Filtering instead of testing one by one makes a failure list the offending texts.
  expect(right.filter(text => !passes(rule, text))).toEqual([])
  expect(wrong.filter(text => passes(rule, text))).toEqual([])
})

// Undefined means that no rule refused the number. "62220212345" has only digits but just 11 of
// them, so the second rule reports it.
it.each([
  ['622202123456', undefined],
  ['9955021234567890123', undefined],
  ['6222 0212 3456', '银行卡号必须全为数字'],
  ['62220212345', '银行卡号长度必须在12到19之间'],
  ['62220212345678901234', '银行卡号长度必须在12到19之间'],
  ['112202123456', '银行卡号开头6位不符合规范'],
  ['572202123456', '银行卡号开头6位不符合规范'],
])('checks the bank card number %s', (text, reason) => {
  expect(bankCard().find(rule => !passes(rule, text))?.message).toBe(reason)
})
