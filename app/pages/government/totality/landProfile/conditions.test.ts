/*
 * Checks that a draft of search conditions gives both the right request and the right chips. Each
 * row changes a few fields of `emptyDraft`, and the result of `readDraft` goes on to
 * `searchRequest`.
 */
import type { Draft } from './conditions'
import { expect, it } from 'vitest'
import { emptyDraft, readDraft, searchRequest } from './conditions'

/**
 * Keeps only the fields that are set, so a row lists just these, and any additional one makes the
 * test fail.
 */
const sent = (request: ReturnType<typeof searchRequest>) => Object.fromEntries(Object.entries(request.toObject()).filter(([, value]) => value))

// For the sizes "10." and "50", the request has a space before the hyphen ("10 -50") but the chip
// has none. A minimum alone adds nothing, because the empty maximum counts as 0.
it.each<[what: string, draft: Partial<Draft>, request: object, chips: string[]]>([
  ['everything', {}, {}, []],
  ['a town by its code, and a land grade by its name', { chosen: { Area: { value: '990121100', label: '青禾镇' }, LandLevel: { value: '2', label: '二等地' } } }, { area: '990121100', landLevel: '二等地' }, ['青禾镇', '二等地']],
  ['everything after a choice was cleared', { chosen: { Year: undefined } }, {}, []],
  ['parcels of 10 to 50 mu', { from: '10.', to: '50' }, { landArea: '10 -50' }, ['10-50']],
  ['parcels of up to 50 mu', { to: '50' }, { landArea: '0-50' }, ['0-50']],
  ['everything when only a minimum size is given', { from: '10' }, {}, []],
  ['pawned parcels (已入当)', { flags: 'Dang' }, { dang: 1 }, ['已入当']],
  ['a household number', { familyNo: ' 100201001 ' }, { familyNo: '100201001' }, ['100201001']],
])('searches for %s', (_, draft, request, chips) => {
  const { form, list } = readDraft({ ...emptyDraft(), ...draft })
  expect(sent(searchRequest(form))).toEqual(request)
  expect(list.map(({ label }) => label)).toEqual(chips)
})
