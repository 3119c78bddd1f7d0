import { expect, it } from 'vitest'
import { trackEdits } from './merge-edits'

interface Entry { id: string, name: string, price?: string, more?: object }

/** What a form of entries shows when it is loaded again after the user has done something in it, and sent it. */
function comeAgain(before: Entry[], act: (entries: Entry[]) => void, outcome: 'unsent' | 'lost' | 'stored', next: Entry[]) {
  const shown = { entries: before }
  const edits = trackEdits()
  edits.reset(shown)
  act(shown.entries)
  if (outcome !== 'unsent')
    edits.send(shown)(outcome)
  return (edits.merge(shown, { entries: next }) as typeof shown).entries.map(({ id, name, price = '' }) => [id, name, price].join(' ').trim())
}

it.each<[string, Entry[], (entries: Entry[]) => void, 'unsent' | 'lost' | 'stored', Entry[], string[]]>([
  ['gives the first entry its id when its reply was lost', [{ id: '', name: '', price: '' }], ([first]) => first!.name = '车', 'lost', [{ id: '1', name: '车', price: '0' }], ['1 车 0']],
  ['knows one again that was sent with an empty part', [], entries => entries.push({ id: '', name: '车', more: {} }), 'lost', [{ id: '1', name: '车', more: { price: 0 } }], ['1 车']],
  ['keeps a new one that was not sent beside one from elsewhere', [{ id: '1', name: '车' }], entries => entries.push({ id: '', name: '房' }), 'unsent', [{ id: '1', name: '车' }, { id: '2', name: '地' }], ['1 车', '房', '2 地']],
  ['shows one that was stored elsewhere beside one that the user enters in its place', [{ id: '', name: '车', price: '' }], ([first]) => first!.price = '2', 'unsent', [{ id: '1', name: '车', price: '1' }], ['车 2', '1 车 1']],
  ['takes off what was deleted elsewhere, but for what he has typed into', [{ id: '1', name: '车' }, { id: '2', name: '房' }], ([, house]) => house!.name = '新房', 'unsent', [], ['新房']],
  ['does not bring back what he has taken off', [{ id: '1', name: '车' }, { id: '2', name: '房' }], entries => entries.pop(), 'unsent', [{ id: '1', name: '车' }, { id: '2', name: '房' }], ['1 车']],
])('%s', (_, before, act, outcome, next, shown) => {
  expect(comeAgain(before, act, outcome, next)).toEqual(shown)
})

it('keeps off what was sent without a reply and taken off since, and nothing that is like it', () => {
  const shown = { entries: [] as Entry[] }
  const edits = trackEdits()
  edits.reset(shown)
  shown.entries.push({ id: '', name: '车' })
  edits.send(shown)('lost')
  shown.entries.pop()
  const stored = [{ id: '1', name: '车' }, { id: '2', name: '车' }]
  expect([1, 2].map(count => (edits.merge(shown, { entries: stored.slice(0, count) }) as typeof shown).entries.map(({ id }) => id))).toEqual([[], ['2']])
})

it('takes a former value that he puts back after a save for typed, also when it is asked for too early', () => {
  const shown = { area: '3.97', name: '东坡' }
  const edits = trackEdits()
  edits.reset(shown)
  shown.area = '50'
  const end = edits.send(shown)
  shown.area = '3.97'
  edits.merge(shown, { area: '3.97', name: '西坡' })
  end('stored')
  for (const name of ['南坡', '北坡']) {
    edits.merge(shown, { area: '50', name })
    expect(shown).toEqual({ area: '3.97', name })
  }
})
