/*
 * Runs `storedOnce` against a fake service in which a record can be stored although its reply is
 * lost. `stored` plays the service's table, and `line` decides which calls get an answer. The
 * cases compare both the replies and the records left at the end. `storedOnce` keeps its sendings
 * in a set that outlives a case, so the clock moves on by a day before each one: only a sending of
 * the same calendar day is taken for a former one.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { noteWord } from './replies'
import { storedOnce } from './stored-once'

/**
 * `vi.mock` is moved above the imports, so its factory can only use a variable that is hoisted as
 * well.
 */
const choose = vi.hoisted(() => vi.fn())
vi.mock('../messages/choose-one', () => ({ chooseOne: choose }))
vi.useFakeTimers()

interface Person { name: string, age: number }
type Line = 'good' | 'weak' | 'dead'

let stored: (Person & { id: number, created: number })[]
let line: Line
beforeEach(() => {
  // With `created` 0 it lies before any `since` reckoned from a sending, so an equal new record is
  // not mistaken for it.
  stored = [{ id: 1, name: '甲', age: 20, created: 0 }]
  // What was sent before is no longer in doubt.
  vi.advanceTimersByTime(24 * 3600_000)
})

const lost = () => Object.assign(new Error('lost'), { mayHaveArrived: true })

function form() {
  const store = storedOnce(async (sent: Person, since) => {
    if (line === 'dead')
      throw lost()
    return stored.filter(one => one.created >= since && one.name === sent.name && one.age === sent.age).map(({ id }) => id)
  }, () => 'stored')
  /** Sends it over such a line. */
  return async (over: Line, person: Person) => {
    line = over
    noteWord(Date.now())
    const call = store(person, async (sent, id) => {
      const old = stored.find(one => one.id === id)
      old ? Object.assign(old, sent) : stored.push({ ...sent, id: stored.length + 1, created: Date.now() })
      // The record is already stored here: only the reply gets lost.
      if (line !== 'good') {
        // The next call gets through.
        line = line === 'weak' ? 'good' : line
        throw lost()
      }
      return 'stored'
    }).catch(() => 'failed')
    // Comes before awaiting the call, because waits on fake timers would otherwise never end.
    await vi.runAllTimersAsync()
    return call
  }
}

it.each<[string, (send: ReturnType<typeof form>) => Promise<unknown>, string[], string[]]>([
  ['finds out by itself whether a record is there', async send => [await send('weak', { name: '甲', age: 20 })], ['stored'], ['甲 20', '甲 20']],
  ['does not ask when the same goes out again', async send => [await send('dead', { name: '乙', age: 1 }), await send('good', { name: '乙', age: 1 })], ['failed', 'stored'], ['甲 20', '乙 1']],
  ['asks whether a changed form is about that record: it is', async (send) => {
    // Returns the very object it was given, since `settle` compares the answer by identity.
    // Without such an answer the mock gives undefined, and the write is stopped.
    choose.mockImplementationOnce(([change]) => change)
    return [await send('dead', { name: '乙', age: 1 }), await send('good', { name: '乙', age: 2 })]
  }, ['failed', 'stored'], ['甲 20', '乙 2']],
  ['asks whether a changed form is about that record: it is another', async (send) => {
    choose.mockImplementationOnce(([, add]) => add)
    return [await send('dead', { name: '乙', age: 1 }), await send('good', { name: '丙', age: 1 })]
  }, ['failed', 'stored'], ['甲 20', '乙 1', '丙 1']],
  ['stores nothing while he thinks it over', async send => [await send('dead', { name: '乙', age: 1 }), await send('good', { name: '丙', age: 1 })], ['failed', 'failed'], ['甲 20', '乙 1']],
  ['looks first also when he has gone back and comes again', async send => [await send('dead', { name: '乙', age: 1 }), await form()('good', { name: '乙', age: 1 })], ['failed', 'stored'], ['甲 20', '乙 1']],
  ['takes the same on the next day for another', async (send) => {
    const first = await send('dead', { name: '乙', age: 1 })
    vi.advanceTimersByTime(24 * 3600_000)
    return [first, await send('good', { name: '乙', age: 1 })]
  }, ['failed', 'stored'], ['甲 20', '乙 1', '乙 1']],
  ['makes a new record after each success', async send => [await send('weak', { name: '乙', age: 1 }), await send('good', { name: '乙', age: 1 })], ['stored', 'stored'], ['甲 20', '乙 1', '乙 1']],
])('%s', async (_, live, replies, left) => {
  expect(await live(form())).toEqual(replies)
  expect(stored.map(({ name, age }) => `${name} ${age}`)).toEqual(left)
})
