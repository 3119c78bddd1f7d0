/*
 * Checks how form rows convert between stored records and typed texts, and which rules they give a
 * field. The comparison of a sent entry with a stored record gets the most attention, because it
 * has to ignore changes of format but notice every real difference. The later cases cover amounts,
 * conditional requirements and limits.
 */
import type { Row } from './fields'
import { loanFile } from '@codes/xyloan'
import { expect, it } from 'vitest'
import { atMost, holdsEntry, rulesOf, toRecord, toValues } from './fields'

const rows: Row[] = [
  { name: 'card', label: '卡号', keys: 'numeric' },
  { name: 'area', label: '面积', kind: 'decimal' },
  { name: 'worth', label: '估价', kind: 'wan' },
  { name: 'isNew', label: '新建', kind: 'yesNo' },
  loanFile.houseCertificate,
]
/**
 * Each value differs from `record` in form only. The card number has a space less, "50.0" and
 * "50.00" are the same number, and 1.20万元 are 12000 yuan. The empty answer and the stored false,
 * which is read as "否", are both written as false.
 */
const values = { card: '6230990000000012345', area: '50.0', worth: '1.20', isNew: '' }
const record = { card: '6230990000000012345 ', area: { value: '50.00' }, worth: { value: '12000' }, isNew: false }
const picture = { fileCategory: loanFile.houseCertificate.category, fileUrl: 'a.jpg', fileName: 'a' }

it.each([
  ['with added spaces and zeros', {}, [picture], true],
  ['with another last digit', { card: '6230990000000012346' }, [picture], false],
  ['with another amount', { area: { value: '50.01' } }, [picture], false],
  ['without the picture', {}, [], false],
])('a stored record %s counts as equal to the sent entry: %s', (_, other, files, isHeld) => {
  expect(holdsEntry(rows, { values, files: [picture] }, { ...record, ...other }, files)).toBe(isHeld)
})

it('shows an amount that was left empty as an empty text, not as 0', () => {
  expect(toValues(rows, { area: { value: '' }, worth: { value: '' } })).toMatchObject({ area: '', worth: '' })
})

// The text "120.5" equals what `read` gives for the stored "120.50", so `toRecord` returns the
// stored value instead of writing the text anew.
it('shows a stored figure without trailing zeros, and sends it back unchanged', () => {
  const stored = { area: { value: '120.50' }, worth: { value: '10000.00' } }
  const shown = toValues(rows, stored)
  expect([shown.area, shown.worth, toRecord(rows, shown, stored).area]).toEqual(['120.5', '1', stored.area])
})

// "0" counts as nothing filled in. A text that is no number becomes NaN, which differs from 0, so
// it does require the field.
it.each([
  ['', false],
  ['0', false],
  ['2.5', true],
  ['青禾农家乐', true],
])('an empty field beside one with the text "%s" is required: %s', (other, isRequired) => {
  const rules = rulesOf({ name: 'count', label: '数量', requiredWith: 'other' }, { other, count: '' })
  expect(rules).toHaveLength(isRequired ? 1 : 0)
})

// Both sides are compared as numbers, so "5.70" is within "5.7". An empty limit becomes 0 and a
// missing one NaN, and both mean that there is no limit.
it.each([
  ['5.7', '5.70', true],
  ['5.7', '5.71', false],
  ['', '57000', true],
  ['0', '57000', true],
  [undefined, '57000', true],
])('if the limit is "%s", the amount "%s" is valid: %s', (limit, typed, isValid) => {
  expect(atMost(limit, '超过限额').validator!(typed, {})).toBe(isValid)
})
