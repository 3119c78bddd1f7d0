/*
 * Drives `usePagedList` with small fake services and compares the rows shown, the final state and
 * often the pages requested. The scripted cases hold each reply until the test releases it, which
 * makes overlapping, late and failed requests reproducible. The later tables change the records or
 * the told count between calls, to check that no row is lost or doubled. The last test measures
 * how many requests run together and which row objects survive a reload.
 */
import type { PagedList, RecordPage } from './use-paged-list'
import { describe, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { usePagedList } from './use-paged-list'

vi.mock('../log')

/** A service with 5 records in pages of 2. The test decides when each reply arrives. */
function setup() {
  const keyword = ref('')
  const records = ['a', 'b', 'c', 'd', 'e']
  const calls: { page: number, arrive: (reply?: RecordPage<string>) => Promise<void>, fail: () => Promise<void> }[] = []
  const list = usePagedList(page => new Promise<RecordPage<string>>((resolve, reject) => {
    const prefix = keyword.value
    const settle = () => new Promise<void>(done => setTimeout(done))
    calls.push({
      page,
      arrive: (reply) => {
        // `records` is read on arrival: page 2 of five records gives c and d, and page 3 only e.
        resolve(reply ?? { recordCount: records.length, resultsList: records.slice((page - 1) * 2, page * 2).map(name => prefix + name) })
        return settle()
      },
      fail: () => {
        reject(new Error('offline'))
        return settle()
      },
    })
  }))
  const last = () => calls.at(-1)!
  /** The reply of a service that does not tell the number of records. */
  const answer = (rows: string) => last().arrive({ resultsList: [...rows] })
  return { list, calls, keyword, records, last, answer }
}

type Kit = ReturnType<typeof setup>

function looks(list: PagedList<string>) {
  return `${list.items.join('')} ${list.state}`
}

describe('a paged list', () => {
  it.each<[string, (kit: Kit) => Promise<unknown>, string, number[]]>([
    ['loads up to the last page and stops', async ({ list, last }) => {
      // Page 3 completes the count (2 * 2 + 1 = 5), so the last two calls of `more` return at
      // once, and settling the old promise again has no effect.
      for (let n = 0; n < 5; n++) {
        list.more()
        await last().arrive()
      }
    }, 'abcde end', [1, 2, 3]],

    ['requests the next page only once when the user reaches the end twice', async ({ list, last }) => {
      list.more()
      await last().arrive()
      list.more()
      // `load` sets the state to loading before its first await, so this second call returns
      // without a request.
      list.more()
      await last().arrive()
    }, 'abcd more', [1, 2]],

    ['requests a failed page again and skips no row', async ({ list, last }) => {
      list.more()
      await last().arrive()
      list.more()
      await last().fail()
      expect(looks(list)).toBe('ab failed')
      list.more()
      await last().arrive()
    }, 'abcd more', [1, 2, 2]],

    ['ignores the reply to an older search', async ({ list, calls, keyword }) => {
      keyword.value = '1'
      list.reload()
      keyword.value = '2'
      list.reload()
      await calls[1]!.arrive()
      await calls[0]!.arrive()
    }, '2a2b more', [1, 1]],

    ['ignores the late failure of an older search', async ({ list, calls }) => {
      list.reload()
      list.reload()
      await calls[1]!.arrive()
      await calls[0]!.fail()
    }, 'ab more', [1, 1]],

    ['reloads all loaded pages of the same query, and keeps the rows until the new ones arrive', async ({ list, records, last }) => {
      list.more()
      await last().arrive()
      list.more()
      await last().arrive()
      records[0] = 'A'
      // Four rows are wanted again, but page 1 is loaded alone, and nothing new is shown until
      // page 2 has completed them.
      list.reload()
      await last().arrive()
      expect(looks(list)).toBe('abcd loading')
      await last().arrive()
    }, 'Abcd more', [1, 2, 1, 2]],

    ['clears its rows for a new query', async ({ list, keyword, last }) => {
      list.more()
      await last().arrive()
      keyword.value = 'x'
      list.reload()
    }, ' loading', [1, 1]],

    ['never adds rows of a new query to those of the old one', async ({ list, keyword, last }) => {
      list.more()
      await last().arrive()
      keyword.value = 'x'
      list.more()
      await last().arrive()
    }, 'xaxb more', [1, 1]],

    ['skips no row after one was deleted', async ({ list, records, last }) => {
      list.more()
      await last().arrive()
      records.shift()
      // The position drops from 2 to 1, which lies in page 1 again. Its reply b, c adds only c, as
      // b is already listed, and page 2 then brings d and e.
      list.remove('a')
      expect(looks(list)).toBe('b more')
      list.more()
      await last().arrive()
      list.more()
      await last().arrive()
    }, 'bcde end', [1, 1, 2]],

    ['stops at the first empty page if the service does not tell the number of records', async ({ list, last }) => {
      list.more()
      await last().arrive({ resultsList: ['a', 'b'], recordCount: 0 })
      expect(list.isCounted).toBe(false)
      list.more()
      await last().arrive({ resultsList: [] })
      expect(list.isCounted).toBe(true)
    }, 'ab end', [1, 2]],

    ['stops at the second page if the service returns all rows for each page', async ({ list, answer }) => {
      list.more()
      await answer('abc')
      list.remove('a')
      list.more()
      // After the removal the position is 2 in pages of 3, so page 1 comes first and adds nothing.
      // Page 2 then repeats it and ends the list.
      await answer('bc')
      await answer('bc')
      expect(looks(list)).toBe('bc end')
      list.reload()
      await answer('b')
      await answer('b')
      expect(looks(list)).toBe('b end')
      list.reload()
      await answer('abc')
      list.more()
      // Two of these rows, b and c, are known from page 1. That is more than half of three and
      // includes the last row, so the page counts as a repeat.
      await answer('xAbc')
      expect(looks(list)).toBe('abc end')
      // If the last row has changed, the rows appear twice, but no third time.
      list.reload()
      await answer('abc')
      list.more()
      await answer('abC')
      list.more()
      await answer('abC')
    }, 'abcabC end', [1, 1, 2, 1, 2, 1, 2, 1, 2, 3]],

    ['loads all rows if the service does not tell their number, and new ones move most of the first page into the second', async ({ list, answer }) => {
      // The second page ends with the new row d, so it is no repeat. Without a count the list
      // cannot tell that rows have moved, so b and c appear twice.
      for (const rows of ['abc', 'bcd', 'e', '']) {
        list.more()
        await answer(rows)
      }
    }, 'abcbcde end', [1, 2, 3, 4]],

    ['loads all rows if the service does not tell their number, and one was deleted and another one added', async ({ list, answer }) => {
      list.more()
      await answer('abc')
      list.more()
      await answer('def')
      list.remove('a')
      list.more()
      // Position 5 lies in page 2, which was the last one loaded, so its equal rows are not taken
      // for the end. They are filtered out, and page 3 follows for g.
      await answer('def')
      await answer('g')
      list.more()
      await answer('')
    }, 'bcdefg end', [1, 2, 2, 3, 4]],
  ])('%s', async (_, play, expected, pages) => {
    const kit = setup()
    await play(kit)
    expect(looks(kit.list)).toBe(expected)
    expect(kit.calls.map(call => call.page)).toEqual(pages)
  })

  // Each case has a name, the records on the server at each call of `more()` (which loads a page of 2 rows), and the rows that the
  // list shows in the end. "-b" means that the user deletes b.
  it.each([
    ['a new row on top', ['abcde', 'Xabcde'], 'abcde'],
    ['new rows before every page', ['abcde', 'Xabcde', 'YXabcde'], 'abcde'],
    ['more new rows than a page holds', ['abcdefg', 'abcdefg', 'ZYXabcdefg'], 'abcdefg'],
    ['a new row at the end', ['abcd', 'abcdX'], 'abcdX'],
    ['a new row, then a deleted one', ['abcdef', 'Xabcdef', '-b', 'Xacdef'], 'acdef'],
    ['a deleted row, then a new one', ['abcdef', 'abcdef', '-b', 'Xacdef'], 'acdef'],
    ['two equal records', ['abbc'], 'abbc'],
    ['rows in the list that others have deleted', ['abcdefg', 'abcdefg', 'bdefg'], 'abcdefg'],
    ['more deleted rows than a page holds', ['abcdefghi', 'abcdefghi', 'defghi'], 'abcdefghi'],
    ['deleted rows that were not loaded yet', ['abcdefg', 'abcdeg'], 'abcdeg'],
    ['a row that others have deleted, then one that the user deletes', ['abcdefg', 'abcdefg', 'bcdefg', '-d', 'bcefg'], 'abcefg'],
  ])('shows each row once: %s', async (_, steps, expected) => {
    let records = ''
    const list = usePagedList(async page => ({ recordCount: records.length, resultsList: [...records.slice((page - 1) * 2, page * 2)] }))
    // The empty steps keep the current records and load the remaining pages; once the list has
    // ended they do nothing.
    for (const step of [...steps, '', '', '']) {
      if (step.startsWith('-')) {
        list.remove(step.slice(1))
        continue
      }
      records = step || records
      // When X moves abcde down, page 2 holds b and c. The count rises from 5 to 6, so listed rows
      // are filtered and only c is added; X itself stays hidden.
      await list.more()
    }
    expect(looks(list)).toBe(`${expected} end`)
  })

  // The service always has the records "abcdefg". Each case says which number of records it tells with a page.
  it.each<[string, (page: number, calls: number) => number]>([
    ['with the first page only', page => page === 1 ? 7 : 0],
    ['not with the last page', page => page === 4 ? 0 : 7],
    ['never', () => 0],
    ['one too high with the first page', page => page === 1 ? 8 : 7],
    ['lower each time', (_, calls) => 30 - calls],
  ])('shows all rows and then stops if the service tells their number %s', async (_, countAt) => {
    let calls = 0
    const list = usePagedList(async (page) => {
      // Turns an endless loop into a failed state. The count that falls each time needs 13
      // requests, because `load` may step back once in each call of `more`.
      if (++calls > 20)
        throw new Error('too many requests')
      return { recordCount: countAt(page, calls), resultsList: [...'abcdefg'.slice((page - 1) * 2, page * 2)] }
    })
    // Seven records fill four pages, and a fifth, empty page may be needed to find the end; the
    // sixth call must do nothing.
    for (let n = 0; n < 6; n++)
      await list.more()
    expect(looks(list)).toBe('abcdefg end')
  })

  it('reloads up to six pages at a time, and keeps the objects of unchanged rows, so that they are not rendered again', async () => {
    const records = Array.from({ length: 30 }, (_, id) => ({ id, name: 'old' }))
    let underWay = 0
    let most = 0
    const list = usePagedList(async (page) => {
      most = Math.max(most, ++underWay)
      // The delay keeps requests that were sent together under way at the same time, so `most`
      // records their peak.
      await new Promise(done => setTimeout(done))
      underWay--
      // Each reply has fresh copies, so a row can keep its identity only if the list keeps its old
      // object.
      return { recordCount: records.length, resultsList: records.slice((page - 1) * 2, page * 2).map(record => ({ ...record })) }
    })
    while (list.state !== 'end')
      await list.more()
    expect(most).toBe(1)

    const before = [...list.items]
    records[9]!.name = 'new'
    await list.reload()
    // After page 1, 14 pages remain, requested in groups of 6, 6 and 2.
    expect(most).toBe(6)
    expect(list.items.map(({ name }) => name)).toEqual(records.map(({ name }) => name))
    expect(list.items.filter((row, index) => row !== before[index])).toEqual([records[9]])
  })
})
