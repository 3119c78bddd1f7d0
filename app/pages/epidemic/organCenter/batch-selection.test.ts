import { expect, it } from 'vitest'
import { BatchSelection } from './batch-selection'

/**
 * Returns the selection after some taps: "*" is a tap on the checkbox for all, "a" a tap on row a.
 * `hidden` names the rows that are not shown: "a" if row a is no longer in the list, "A" if it may be on a page that is not loaded yet.
 */
function after(taps: string, hidden = '', total = 57) {
  const selection = new BatchSelection<string>({
    idOf: row => row,
    total: () => total,
    isShown: row => !hidden.toLowerCase().includes(row),
    mayFollow: row => hidden.includes(row.toUpperCase()),
  })
  for (const tap of taps) {
    if (tap === '*')
      selection.isAll = !selection.isAll
    else
      selection.toggle(tap)
  }
  return selection
}

it.each([
  ['', '', '全选', undefined],
  ['aa', '', '全选', undefined],
  ['**', '', '全选', undefined],
  ['ab', '', '已选中2人', { flag: 1, ids: ['a', 'b'] }],
  ['a*', '', '已选中57', { flag: 1, ids: [] }],
  ['*ab', '', '已选中55人', { flag: 0, ids: ['a', 'b'] }],
  ['*aa', '', '已选中57', { flag: 1, ids: [] }],
  ['*a*', '', '已选中57', { flag: 1, ids: [] }],
  ['ab', 'a', '已选中1人', { flag: 1, ids: ['b'] }],
  ['a', 'a', '全选', undefined],
  ['ab', 'A', '已选中2人', { flag: 1, ids: ['a', 'b'] }],
  ['*ab', 'a', '已选中56人', { flag: 0, ids: ['a', 'b'] }],
  ['*ab', 'A', '已选中55人', { flag: 0, ids: ['a', 'b'] }],
  ['*', '', '已全选', { flag: 1, ids: [] }, Infinity],
  ['*ab', '', '已全选，2人除外', { flag: 0, ids: ['a', 'b'] }, Infinity],
])('after the taps "%s", with the rows "%s" hidden, the caption is %s', (taps, hidden, caption, sent, total?: number) => {
  const selection = after(taps, hidden, total)
  expect([selection.caption, selection.toSend()]).toEqual([caption, sent])
})

it('sends nothing when all rows were selected and then each one deselected', () => {
  expect(after('*ab', '', 2).toSend()).toBeUndefined()
})

it('shows rows of later pages as selected after a tap on "all"', () => {
  expect([after('*a'), after('a')].map(selection => Array.from('az', row => selection.has(row)))).toEqual([[false, true], [true, false]])
})

it('sends a single row without changing the selection', () => {
  const selection = after('*ab')
  expect([selection.toSend('z'), selection.count]).toEqual([{ flag: 1, ids: ['z'] }, 55])
})
