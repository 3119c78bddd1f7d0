/*
 * Runs `createOnce` against a small server in memory that can lose replies, refuse searches or
 * miss writes, and checks what each submission returns and which records exist in the end.
 * `openForm` builds a form on that server, while `openOrder` takes a search and a write from the
 * test itself. Time is faked: it moves only when a test advances it, which makes the order of
 * taps, replies and searches exact. Submissions outlive a form, so they are reset before each
 * test.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { noteServerTime } from '../server-time'
import { createOnce, holdsSent, restoreSubmissions } from './create-once'
import { setLastTap } from './replies'

/**
 * Vitest moves `vi.mock` above the imports, so the functions that its factories use must be
 * hoisted as well.
 */
const [chooseOne, confirm] = vi.hoisted(() => [vi.fn(), vi.fn()])
vi.mock('../messages/choose-one', () => ({ chooseOne }))
vi.mock('../messages/feedback', () => ({ confirm }))
vi.useFakeTimers()

interface Person { name: string, age: number }
/** `weak`: the reply to a write is lost. `dead`: the app cannot search for the record either. `noWrites`: writes do not reach the server. */
type Connection = 'good' | 'weak' | 'dead' | 'noWrites'

/**
 * The records on the server. `created` lets a search leave out those from before a submission.
 */
let stored: (Person & { id: number, created: number })[]
let connection: Connection
/**
 * Read when a form is opened. A test must set it before it calls `openForm`, so the cases about
 * orders open forms of their own and ignore the one passed to them.
 */
let isFinal: boolean

beforeEach(() => {
  // Equal to what the first case sends, but far too old to be taken for its record.
  stored = [{ id: 1, name: '甲', age: 20, created: 0 }]
  isFinal = false
  noteServerTime(new Date().toUTCString())
  localStorage.clear()
  // After a reset both mocks return `undefined`, as if the user had closed the question. A test
  // that wants another answer has to give it.
  chooseOne.mockReset()
  confirm.mockReset()
  // Must follow `clear()`: it reads the submissions back from the emptied storage, and so forgets
  // those of the previous test.
  restoreSubmissions()
})

/**
 * `mayHaveArrived` marks a write whose outcome is unknown. An error without it is a refusal, after
 * which nothing needs to be searched for.
 */
const lost = () => Object.assign(new Error('lost'), { mayHaveArrived: true })

/** Lets a form end with `outcome` if its write was lost or refused. A programming error still fails the test. */
const unlessBroken = (outcome: string) => (error: Error) => error instanceof TypeError ? Promise.reject(error) : outcome

/**
 * `tab` holds the functions of one copy of the modules. Both must come from the same copy, because
 * the time of the last tap is set in one module and used by the other.
 */
function openForm(tab = { createOnce, setLastTap }) {
  const store = tab.createOnce(async (sent: Person, since) => {
    if (connection === 'dead')
      throw lost()
    return stored.filter(one => one.created >= since && one.name === sent.name && one.age === sent.age).map(({ id }) => id)
  }, () => 'stored', { isFinal })
  return async (over: Connection, person: Person, tappedAt = Date.now()) => {
    connection = over
    tab.setLastTap(tappedAt)
    const call = store(person, async (sent, id) => {
      if (connection === 'noWrites')
        throw lost()
      // An `id` comes with a correction of a known record. Without a match, the content is added
      // as a new record.
      const old = stored.find(one => one.id === id)
      old ? Object.assign(old, sent) : stored.push({ ...sent, id: stored.length + 1, created: Date.now() })
      if (connection !== 'good') {
        // "weak" loses just one reply, so the search after it succeeds. "dead" stays, and the
        // search fails too. In both cases the record has been stored already.
        connection = connection === 'weak' ? 'good' : connection
        throw lost()
      }
      return 'stored'
    }).catch(unlessBroken('failed'))
    // Waiting for `call` alone could hang, as fake timers stand still. Each submission therefore
    // takes 30 s on the clock, which the cases with `start` count on.
    await vi.advanceTimersByTimeAsync(30_000)
    return call
  }
}

/**
 * Answers one question only: 0 corrects the earlier record, 1 adds another. A further question
 * would get `undefined` and send nothing.
 */
const choose = (at: number) => chooseOne.mockImplementationOnce(choices => choices[at])
const [young, old] = [{ name: '乙', age: 1 }, { name: '乙', age: 2 }]

it.each<[string, (send: ReturnType<typeof openForm>) => Promise<unknown>, string[], string[]]>([
  ['finds a record whose reply was lost', async send => [await send('weak', { name: '甲', age: 20 })], ['stored'], ['甲 20']],
  ['stores the same content once, without a question, when it is sent again after a lost reply', async send => [await send('dead', young), await send('good', young)], ['failed', 'stored'], ['乙 1']],
  ['changes the stored record if the user chooses to correct it', async (send) => {
    // 乙 1 was stored with id 2 although its reply was lost. The second write receives that id and
    // turns the record into 乙 2.
    choose(0)
    return [await send('dead', young), await send('good', old)]
  }, ['failed', 'stored'], ['乙 2']],
  ['changes the record that it has found, not an equal one of a colleague', async (send) => {
    // The answer serves the second submission, whose write does not arrive. The third must go on
    // with id 2 without asking again, though the colleague's record 3 already has the same
    // content.
    choose(0)
    const first = [await send('dead', young), await send('noWrites', old)]
    stored.push({ ...old, id: 3, created: Date.now() })
    return [...first, await send('good', old)]
  }, ['failed', 'failed', 'stored'], ['乙 2', '乙 2']],
  ['adds a second record if the user chooses to', async (send) => {
    choose(1)
    return [await send('dead', young), await send('good', old)]
  }, ['failed', 'stored'], ['乙 1', '乙 2']],
  ['sends nothing if the user closes the question', async send => [await send('dead', young), await send('good', old)], ['failed', 'failed'], ['乙 1']],
  ['asks the user if the search for the unanswered submission fails', async send => [await send('dead', young), await send('dead', young), confirm.mock.calls[0]![0].message], ['failed', 'failed', '上次提交的内容可能已经保存，这次仍要提交吗？'], ['乙 1']],
  ['searches for the unanswered submission even if the form was closed and opened again', async send => [await send('dead', young), await openForm()('good', young)], ['failed', 'stored'], ['乙 1']],
  ['finds the unanswered submission although the clock of the phone, which was eight hours fast, has been corrected since', async (send) => {
    const first = await send('dead', young)
    // The fake clock stays and the server's time moves instead, which changes their difference
    // just as a corrected phone would. A start of the search worked out anew from this difference
    // would lie eight hours after the record.
    noteServerTime(new Date(Date.now() + 8 * 3600_000).toUTCString())
    return [first, await send('good', young)]
  }, ['failed', 'stored'], ['乙 1']],
  ['finds a record although the server sends its time twice', async (send) => {
    const date = new Date().toUTCString()
    // If this text led to an invalid date, `since` would be `NaN`, `created >= since` would be
    // false for each record, and the lost submission would not be found.
    noteServerTime(`${date}, ${date}`)
    return [await send('weak', young)]
  }, ['stored'], ['乙 1']],
  ['lets the user correct the unanswered submission if a new form differs from it only in the time of day', async (send) => {
    choose(0)
    const [morning, noon] = ['2026-03-05 08:30:00', '2026-03-05 12:00:05'].map(name => ({ name, age: 1 }))
    return [await send('dead', morning!), await openForm()('good', noon!)]
  }, ['failed', 'stored'], ['2026-03-05 12:00:05 1']],
  ['asks before it sends the same order again, even after a restart on the next day', async () => {
    isFinal = true
    const first = await openForm()('dead', young)
    vi.advanceTimersByTime(24 * 3600_000)
    // Stands for the restart: the unanswered order now comes from storage. The next submission is
    // declined, the one after it confirmed, so one more record is added.
    restoreSubmissions()
    const second = await openForm()('good', young)
    confirm.mockResolvedValueOnce(true)
    return [first, second, await openForm()('good', young)]
  }, ['failed', 'failed', 'stored'], ['乙 1', '乙 1']],
  ['asks again before it repeats an order, even if the user has sent another order since', async () => {
    isFinal = true
    const send = openForm()
    const first = await send('dead', young)
    // This consent covers the order of 乙 2 only. The repeated 乙 1 raises a new question, which is
    // left unanswered.
    confirm.mockResolvedValueOnce(true)
    return [first, await send('good', old), await send('good', young)]
  }, ['failed', 'stored', 'failed'], ['乙 1', '乙 2']],
  ['stores a second equal record if the first has succeeded', async send => [await send('weak', young), await send('good', young)], ['stored', 'stored'], ['乙 1', '乙 1']],
  ['stores a second equal record although the clock of the phone has been set back since the first', async (send) => {
    const first = await send('good', young)
    // The next tap now has an earlier time than the first success, although it came later. It must
    // still count as a new submission.
    vi.setSystemTime(Date.now() - 3600_000)
    return [first, await send('good', young)]
  }, ['stored', 'stored'], ['乙 1', '乙 1']],
  ['adds a second equal record only if the user has tapped after the first success', async (send) => {
    // The second tap is dated before the first submission, so it counts as a repeated tap: it gets
    // the reply "stored", but adds no record.
    const start = Date.now()
    // The third tap came after the first success, but before the app handled the second tap (after 30 s).
    return [await send('good', young), await send('good', young, start - 1), await send('good', young, start + 20_000)]
  }, ['stored', 'stored', 'stored'], ['乙 1', '乙 1']],
])('%s', async (_, act, replies, added) => {
  expect(await act(openForm())).toEqual(replies)
  // Leaves out the record that was there from the start.
  expect(stored.slice(1).map(({ name, age }) => `${name} ${age}`)).toEqual(added)
})

it('knows the orders that were sent from another tab of the app, and whether their replies have come', async () => {
  isFinal = true
  // The imports below then give new copies of the modules, which share `localStorage` but no
  // variables with the first ones, like a second tab.
  vi.resetModules()
  const newer = openForm({ ...await import('./create-once'), ...await import('./replies') })
  const older = openForm()
  expect([await newer('dead', young), await older('good', old), confirm.mock.calls.length]).toEqual(['failed', 'failed', 1])
  expect([await older('good', young), await newer('good', young)]).toEqual(['stored', 'stored'])
  // The lost write had already stored one of these two records, so just one of the last two
  // submissions has added another.
  expect(stored.slice(1).map(({ age }) => age)).toEqual([1, 1])
})

/** Returns a form whose record `find` searches for, and a function that sends it. `write` takes the place of the service. */
function openOrder(find: () => Promise<number[]>, options: object) {
  // A record that the search has found gives "found", while "stored" comes from the write itself.
  // The replies thus tell which way a submission went.
  const store = createOnce(find, () => 'found', options)
  // Unlike the function from `openForm`, this one does not advance the clock: the test has to do
  // so before it awaits a slow call.
  return (write: () => Promise<string>, tappedAt = Date.now()) => {
    setLastTap(tappedAt)
    return store(young!, write).catch(unlessBroken('refused'))
  }
}

it('sends an order without a question if the earlier one is refused while the app searches for it', async () => {
  // The search takes 1000 ms and finds nothing. Started at 100 ms, it is still running when the
  // first order is refused at 800 ms, so by its end there is no open order left to ask about.
  const send = openOrder(() => new Promise(resolve => setTimeout(resolve, 1000, [])), { isFinal: true })
  const first = send(() => new Promise((_, reject) => setTimeout(reject, 800, new Error('已售罄'))))
  await vi.advanceTimersByTimeAsync(100)
  const second = send(async () => 'stored')
  await vi.advanceTimersByTimeAsync(2000)
  expect([await first, await second, confirm.mock.calls]).toEqual(['refused', 'stored', []])
})

it('adds a second equal record if the user has tapped after a search had found the first, but before its reply came', async () => {
  const start = Date.now()
  const write = vi.fn(() => new Promise<string>(resolve => setTimeout(resolve, 3000, 'stored')))
  const send = openOrder(async () => [1], {})
  const first = send(write)
  await vi.advanceTimersByTimeAsync(1000)
  // At 1000 ms the search finds the record of the first write, which is still waiting for its
  // reply, so nothing is written.
  expect(await send(write)).toBe('found')
  await vi.advanceTimersByTimeAsync(3000)
  // Tapped at 2000 ms: after "found" at 1000 ms, but before the first reply at 3000 ms. The user
  // had already seen a success, so this is a new record and the second call of `write`.
  const third = send(write, start + 2000)
  await vi.advanceTimersByTimeAsync(3000)
  expect([await first, await third, write.mock.calls.length]).toEqual(['stored', 'stored', 2])
})

it('does not take the record of an earlier submission for that of an equal one, even if its reply came an hour later, as the phone was put away', async () => {
  // The search returns record 1 whatever is asked. That record belongs to the first submission, so
  // the second, whose write is lost, must fail rather than claim it.
  const send = openOrder(async () => [1], {})
  const first = send(() => new Promise(resolve => setTimeout(resolve, 3600_000, 'stored')))
  await vi.advanceTimersByTimeAsync(3601_000)
  const second = send(() => Promise.reject(lost()))
  await vi.advanceTimersByTimeAsync(30_000)
  expect([await first, await second]).toEqual(['stored', 'refused'])
})

it('recognises the second of two equal records in a list without dates', async () => {
  const ids: number[] = []
  // Without dates, a record can only be told apart by its id. After the second write the search
  // gives 1 and 2, and 1 is known from the first submission. The copy keeps an earlier result from
  // growing with `ids`.
  const send = openOrder(async () => [...ids], { undated: true })
  const write = (isLost: boolean) => async () => {
    ids.push(ids.length + 1)
    if (isLost)
      throw lost()
    return 'stored'
  }
  for (const isLost of [false, true]) {
    const call = send(write(isLost))
    await vi.advanceTimersByTimeAsync(30_000)
    expect(await call).toBe(isLost ? 'found' : 'stored')
  }
})

// Only what was sent counts, and empty values in it match anything. Numbers are compared by value,
// with or without a `value` around them, so "180" equals "180.00". Of times only the seconds
// matter, and lists must have the same length.
it.each<[sent: object, stored: object, isEqual: boolean]>([
  [{ name: '乙 ', age: '1', note: '' }, { name: '乙', age: 1, note: '补录' }, true],
  [{ pay: '180' }, { pay: '180.00' }, true],
  [{ price: { value: '57000.00' } }, { price: { value: '57000' } }, true],
  [{ price: '2.50' }, { price: { value: '2.5' } }, true],
  [{ price: { value: '57000' } }, { price: { value: '5700' } }, false],
  [{ price: { value: '57000' } }, {}, false],
  [{ day: { seconds: 1, nanos: 0 } }, { day: { seconds: 1, nanos: 5 } }, true],
  [{ day: { seconds: 1, nanos: 0 } }, { day: { seconds: 2, nanos: 0 } }, false],
  [{ price: { value: '' }, day: undefined, members: [] }, {}, true],
  [{ members: [{ id: '', name: '甲' }] }, { members: [{ id: '7', name: '甲' }] }, true],
  [{ members: [{ name: '甲' }] }, { members: [{ name: '甲' }, { name: '乙' }] }, false],
])('after %j was sent, a stored %j counts as equal: %s', (sent, stored, isEqual) => {
  // The creation time equals the 5 passed to `holdsSent`, so the content alone decides.
  expect(holdsSent(sent, 5)({ ...stored, createDate: { seconds: 5 } })).toBe(isEqual)
})
