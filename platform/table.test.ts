/*
 * Checks how a table selects, sorts, pages, changes and restores its rows. The filter and sort
 * cases only read one small table without a message type. The last test builds a second table with
 * a message type, which supplies default values and new ids, and its steps depend on each other up
 * to the reset.
 */
import { UUIDValue } from '@proto/types'
import { CountryPersonGroupDto } from '@proto/zara'
import { expect, it } from 'vitest'
import { at } from './clock'
import { resetAll } from './reset'
import { table } from './table'

interface Goods { id: string, name: string, area: string, state: string, tags: string, price: { value: string }, isHot: boolean, date: { seconds: number, nanos: number } }

const goods = table<Goods>('goods', [
  { id: 'a', name: '苹果', area: '990121100201', state: '0', tags: '01,03', price: { value: '9.50' }, isHot: true, date: at(3000) },
  { id: 'b', name: '青苹果', area: '990121101201', state: '2', tags: '03', price: { value: '12.00' }, isHot: false, date: at(1000) },
  { id: 'c', name: '花椒', area: '990121100202', state: '1', tags: '', price: { value: '80.00' }, isHot: false, date: at(3000) },
])

/**
 * `find` skips fields that are '', 0 or { value: '' }, so each case filters only by what it adds.
 */
const request = { word: '', area: '', state: '', tag: '', least: { value: '' }, most: 0, isHot: '' }

// The tag '0' finds nothing because `has` compares whole entries of '01,03'. isHot '0' is a
// non-empty text, so it does filter.
it.each([
  [{}, 'abc'],
  [{ word: ' 苹果 ' }, 'ab'],
  [{ area: '990121100' }, 'ac'],
  [{ state: '0,2' }, 'ab'],
  [{ tag: '03' }, 'ab'],
  [{ tag: '0' }, ''],
  [{ least: { value: '12' } }, 'bc'],
  [{ most: 12 }, 'ab'],
  [{ isHot: '1' }, 'a'],
  [{ isHot: '0' }, 'bc'],
  [{ word: '苹果', area: '990121101' }, 'b'],
])('filters by %j', (sent, ids) => {
  const found = goods.find({ ...request, ...sent }, {
    word: ['contains', 'name'],
    area: 'prefix',
    state: 'oneOf',
    tag: ['has', 'tags'],
    least: ['from', 'price'],
    most: ['to', 'price'],
    isHot: 'flag',
  })
  expect(found.map(({ id }) => id).join('')).toBe(ids)
})

it('sorts rows and returns a page of them', () => {
  // The dates of a and c are equal, so descending order puts c, added later, first: c, a, b. Page
  // two holds only b.
  expect(goods.page({ curPage: 2, pageSize: 2 }, {}, '-date')).toMatchObject({ resultsList: [{ id: 'b' }], curPage: 2, pageSize: 2, recordCount: 3 })
  expect(goods.find({}, {}, '-').map(({ id }) => id)).toEqual(['c', 'b', 'a'])
  expect(goods.page({ curPage: 0, pageSize: 0 }, {}, '-date').resultsList.map(({ id }) => id)).toEqual(['c', 'a', 'b'])
})

it('adds, changes and deletes records, and restores the seed data at a reset', () => {
  const groups = table('groups', CountryPersonGroupDto, [{ groupName: '河长组', area: '990121100201' }])
  const { groupId } = groups.all[0]!

  const added = groups.save({ groupName: '护林组' })
  expect(added.groupId!.value).toMatch(/^[\da-f-]{36}$/)
  expect(added.area).toBe('')

  // The empty name is ignored, as it is not listed as shown.
  groups.save({ groupId, groupName: '', area: '990121100202' })
  expect(groups.get(groupId)).toMatchObject({ groupName: '河长组', area: '990121100202' })
  groups.save({ groupId, groupName: '', area: '' }, ['area'])
  expect(groups.get(groupId)).toMatchObject({ groupName: '河长组', area: '' })

  expect(groups.delete([groupId!, new UUIDValue().setValue('nobody').toObject()])).toBe(1)
  expect(() => groups.get(groupId)).toThrow(expect.objectContaining({ code: 5 }))

  // The next access to `all` fills the table again from its seeds, with the same id as before.
  resetAll()
  expect(groups.all).toMatchObject([{ groupId, area: '990121100201' }])
})
