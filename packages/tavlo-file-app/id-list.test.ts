/*
 * Checks `withId`: a new id is appended or, in a full list, replaces the last; a duplicate or an
 * overlong list leaves the ids unchanged.
 */
import { expect, it } from 'vitest'
import { withId } from './id-list'

it.each([
  { ids: [], id: 'a', count: 8, list: ['a'] },
  { ids: ['a'], id: 'b', count: 8, list: ['a', 'b'] },
  { ids: ['a'], id: 'b', count: 1, list: ['b'] },
  { ids: ['a', 'b', 'c'], id: 'd', count: 3, list: ['a', 'b', 'd'] },
  { ids: ['a', 'b'], id: 'a', count: 2, list: ['a', 'b'] },
  { ids: ['a', 'b'], id: 'c', count: 1, list: ['a', 'b'] },
])('adds $id to $ids, with at most $count ids: $list', ({ ids, id, count, list }) => {
  expect(withId(ids, id, count)).toEqual(list)
})
