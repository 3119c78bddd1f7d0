/*
 * Checks `trackEdits` by playing through a reload: a form takes its first state with `reset`, is
 * edited, perhaps sent, and then merged with what has arrived. The edits change the shown objects
 * in place, because the tracker finds the copy of an entry by the object itself. `comeAgain` runs
 * this sequence for lists. The later tests call the tracker directly, for single fields and for
 * several merges in a row.
 */
import { expect, it } from 'vitest'
import { trackEdits } from './merge-edits'

interface Entry { id: string, name: string, price?: string, more?: object }

/**
 * Lets `act` edit the entries in a form, sends the form unless `outcome` is "unsent", and reloads it with the entries `next`.
 * Returns the entries that the form then shows.
 */
function comeAgain(before: Entry[], act: (entries: Entry[]) => void, outcome: 'unsent' | 'lost' | 'stored', next: Entry[]) {
  const shown = { entries: before }
  const edits = trackEdits()
  edits.reset(shown)
  act(shown.entries)
  // Without a call of `send`, the tracker has no sent copy, so it cannot match an added entry to a
  // stored one by content.
  if (outcome !== 'unsent')
    edits.send(shown)(outcome)
  // An entry without an id or price loses the spaces left by the empty parts: "房" has neither.
  // `more` is not shown.
  return (edits.merge(shown, { entries: next }) as typeof shown).entries.map(({ id, name, price = '' }) => [id, name, price].join(' ').trim())
}

it.each<[string, Entry[], (entries: Entry[]) => void, 'unsent' | 'lost' | 'stored', Entry[], string[]]>([
  ['gives a new entry its id after a lost reply', [{ id: '', name: '', price: '' }], ([first]) => first!.name = '车', 'lost', [{ id: '1', name: '车', price: '0' }], ['1 车 0']],
  ['recognises a new entry although the service has filled in its empty part', [], entries => entries.push({ id: '', name: '车', more: {} }), 'lost', [{ id: '1', name: '车', more: { price: 0 } }], ['1 车']],
  ['keeps a new entry that was not sent, and adds one from another phone', [{ id: '1', name: '车' }], entries => entries.push({ id: '', name: '房' }), 'unsent', [{ id: '1', name: '车' }, { id: '2', name: '地' }], ['1 车', '房', '2 地']],
  ['keeps the blank entry that the user has begun to fill in, and adds the stored entry', [{ id: '', name: '车', price: '' }], ([first]) => first!.price = '2', 'unsent', [{ id: '1', name: '车', price: '1' }], ['车 2', '1 车 1']],
  ['removes entries that were deleted on another phone, except those that the user has edited', [{ id: '1', name: '车' }, { id: '2', name: '房' }], ([, house]) => house!.name = '新房', 'unsent', [], ['新房']],
  ['does not bring back an entry that the user has removed', [{ id: '1', name: '车' }, { id: '2', name: '房' }], entries => entries.pop(), 'unsent', [{ id: '1', name: '车' }, { id: '2', name: '房' }], ['1 车']],
])('%s', (_, before, act, outcome, next, shown) => {
  expect(comeAgain(before, act, outcome, next)).toEqual(shown)
})

it('does not bring back an entry that the user has added, sent and then removed, but shows an equal one that a colleague adds later', () => {
  const shown = { entries: [] as Entry[] }
  const edits = trackEdits()
  edits.reset(shown)
  shown.entries.push({ id: '', name: '车' })
  edits.send(shown)('lost')
  shown.entries.pop()
  const stored = [{ id: '1', name: '车' }, { id: '2', name: '车' }]
  // The order counts: the first merge uses up the sent entry on record 1, which then belongs to
  // the base. So the second merge drops 1 as removed and shows 2. The ids are read after each
  // merge, as it changes the list in place.
  expect([1, 2].map(count => (edits.merge(shown, { entries: stored.slice(0, count) }) as typeof shown).entries.map(({ id }) => id))).toEqual([[], ['2']])
})

// After the outcome come the old value, the typed one, the arriving one and the expected one.
it.each<[string, 'lost' | 'stored', string, string, string, string]>([
  ['shows the value as the service formats it', 'stored', '3.00', '3', '3.00', '3.00'],
  ['shows the value that the service has made of the sent one', 'stored', '', '柳湾 村', '柳湾村', '柳湾村'],
  ['keeps the sent value if the service has kept the old one', 'stored', '东坡', '西坡', '东坡', '西坡'],
  ['keeps the sent value if it may not have been stored', 'lost', '', '西坡', '南坡', '西坡'],
])('%s', (_, outcome, before, typed, next, expected) => {
  const shown = { name: before }
  const edits = trackEdits()
  edits.reset(shown)
  shown.name = typed
  edits.send(shown)(outcome)
  expect(edits.merge(shown, { name: next })).toEqual({ name: expected })
})

it('keeps the old value if the user restores it while the new one is being saved', () => {
  const shown = { area: '3.97', name: '东坡' }
  const edits = trackEdits()
  edits.reset(shown)
  shown.area = '50'
  // The outcome is held back, so that the next merge happens during the save.
  const end = edits.send(shown)
  shown.area = '3.97'
  edits.merge(shown, { area: '3.97', name: '西坡' })
  end('stored')
  // The first round still has the sent copy and then drops it. In the second, only the base "50"
  // marks "3.97" as an edit.
  for (const name of ['南坡', '北坡']) {
    edits.merge(shown, { area: '50', name })
    expect(shown).toEqual({ area: '3.97', name })
  }
})
