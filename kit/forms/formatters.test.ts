/*
 * Runs typed texts through the formatters, one table per formatter, and compares each result with
 * the text the field should end up with. The expected texts are then formatted once more, so every
 * row added here also has to be a fixed point of its formatter.
 */
import { expect, it } from 'vitest'
import { certificateNumber, figure, identityNumber, personName, phoneNumber, searchTerm } from './formatters'

// Several phone rows must stay as typed. "8613-8001" loses its 86 only in the digits, and 138001
// is no mobile number, so the text is returned with prefix and hyphen. The slash between two
// numbers likewise fails both tests in `phoneNumber`.
it.each([
  [personName, [
    ['欧　阳', '欧阳'],
    ['欧阳新。', '欧阳新'],
    ['阿依古丽•买买提', '阿依古丽·买买提'],
    ['阿依古丽 . 买买提', '阿依古丽·买买提'],
    ['阿依古丽．买买提・艾力', '阿依古丽·买买提·艾力'],
    ['Anna J. Müller', 'Anna J. Müller'],
  ]],
  [identityNumber, [['99012119800101001x', '99012119800101001X'], ['990121 19800101 ００1ｘ。', '99012119800101001X'], ['护照 c1234567', 'C1234567']]],
  [certificateNumber, [['e1234 5678', 'E12345678']]],
  [phoneNumber, [
    ['138-0013-8000', '13800138000'],
    ['+86 138 0013 8000', '13800138000'],
    ['+86-138-0013-8000', '13800138000'],
    ['8613800138000', '13800138000'],
    ['0086 138 0013 8000', '13800138000'],
    ['１３８00138000', '13800138000'],
    ['138-0013-80', '138001380'],
    ['0359-1234567', '0359-1234567'],
    ['8613-8001', '8613-8001'],
    ['13800138000/13900139000', '13800138000/13900139000'],
    ['test3', 'test3'],
  ]],
  [figure, [['１２', '12'], ['1。5', '1.5'], ['10,000.5', '10000.5'], ['10,000', '10,000'], ['2,5', '2,5'], ['0,7000', '0,7000'], ['6230 9900', '62309900'], ['-３', '-3'], ['十', '十']]],
  [searchTerm, [
    ['张玉勇。', '张玉勇'],
    [' 张三　', '张三'],
    ['99012119800101001x', '99012119800101001X'],
    ['阿依古丽•买买提', '阿依古丽·买买提'],
    ['1.5L xl', '1.5L xl'],
    ['张　娟', '张娟'],
    ['990121 19800101 001x', '99012119800101001X'],
    ['\u202D138 0013 8000\u202C', '13800138000'],
    ['苹果 红富士', '苹果 红富士'],
  ]],
])('%o', (format, cases) => {
  expect(cases.map(([typed]) => [typed, format(typed!)])).toEqual(cases)
  // Formatting the result again must not change it: otherwise the field would take it for a stored value with errors, and stop formatting.
  expect(cases.map(([, formatted]) => format(formatted!))).toEqual(cases.map(([, formatted]) => formatted))
})
