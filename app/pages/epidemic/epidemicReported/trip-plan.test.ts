/*
 * Checks which trip belongs to whom while people are selected, removed and switched between
 * travelling together and alone. Most tests build a plan with `planOf`, change it, and compare
 * what `returnRequest` would send, reduced by `sent` to a short form. The last ones check the legs
 * of a trip and the rules for places and dates.
 */
import { YqPersonReportRelDto } from '@proto/plague'
import { expect, it } from 'vitest'
import { returnRequest } from './report-request'
import { addTransit, arrivesInTime, endsWhereItBegins, reduceTransit, TripPlan } from './trip-plan'

/** All three have the same name, to test that the plan distinguishes people by id. */
const persons = ['a', 'b', 'c'].map(personId => YqPersonReportRelDto.from({ personId, realName: '王磊', personType: 2 }).toObject())
/**
 * Codes serve as names too. The position of a code decides its level: the first is the province,
 * the fifth the village.
 */
const chain = (...codes: string[]) => codes.map(areaCode => ({ areaCode, areaName: areaCode }))

/**
 * Selects the people in the given order and marks each trip with its first owner, so that a test
 * can see later where the trip has gone.
 */
function planOf(...ids: string[]) {
  const plan = new TripPlan()
  ids.forEach(id => plan.toggle(id))
  plan.forms.forEach(form => form.reason = `trip of ${form.personId}`)
  return plan
}

/**
 * Returns whether they travel together (1) or alone (2), the ids of the people in the order sent,
 * and the reasons of the trips. It passes all three people, and `returnRequest` leaves out those
 * without a form in the plan.
 */
function sent(plan: TripPlan) {
  const { isPeer, personsList, tripsList } = returnRequest(plan, persons).toObject()
  return [isPeer, personsList.map(person => person.personId).join(''), tripsList.map(trip => trip.reason)]
}

it('sends the trips in the order of the list of people, not in the order of selection', () => {
  const plan = planOf('c', 'a', 'b')
  plan.toggle('b')
  // The second toggle has removed "b". For people travelling alone, the two lists must match by
  // position, so "a" comes first in both.
  expect(sent(plan)).toEqual([2, 'ac', ['trip of a', 'trip of c']])
})

it('keeps the trip of a group when its first member is removed, and when everybody is removed and selected again', () => {
  const plan = planOf('c', 'a', 'b')
  plan.isTogether = true
  // The group shares the trip of "c", who was selected first, although "a" leads the list of
  // people.
  expect(sent(plan)).toEqual([1, 'abc', ['trip of c']])
  plan.toggle('c')
  expect(sent(plan)).toEqual([1, 'ab', ['trip of c']])
  plan.shownForms[0]!.reason = 'corrected trip'
  // With nobody selected no trip is shown, but the plan still has to remember the corrected one
  // for "c".
  plan.keepOnly([])
  expect(plan.shownForms).toEqual([])
  plan.toggle('c')
  expect(sent(plan)).toEqual([1, 'c', ['corrected trip']])
  plan.isTogether = false
  expect(sent(plan)).toEqual([2, 'c', ['corrected trip']])
})

it('keeps the typed trips when the user removes a person and selects them again, or changes the answer about travelling together and changes it back', () => {
  const plan = planOf('b', 'a')
  plan.toggle('b')
  plan.toggle('b')
  plan.isTogether = true
  plan.toggle('c')
  // "c" joins while the group shows a single trip, and so has typed none: the reason of "c" is
  // empty below.
  expect(plan.shownForms).toHaveLength(1)
  plan.isTogether = false
  expect(plan.shownForms.map(form => [form.personId, form.reason])).toEqual([['a', 'trip of a'], ['b', 'trip of b'], ['c', '']])
})

it('does not give the trip of a removed person to the next one, unless they have none and travelled together', () => {
  const plan = planOf('a', 'b')
  // Removes somebody while the group travels together, then goes back to separate trips.
  const switchAndRemove = (personId: string) => {
    plan.isTogether = true
    plan.toggle(personId)
    plan.isTogether = false
  }
  switchAndRemove('a')
  // "b" has a trip, which must not be replaced by that of "a".
  expect(sent(plan)).toEqual([2, 'b', ['trip of b']])
  plan.toggle('c')
  switchAndRemove('b')
  // "c" has typed nothing, and so takes over the trip that the two shared.
  expect(sent(plan)).toEqual([2, 'c', ['trip of b']])
  // Changing the trip of "c" must not change that of "b", from which it came.
  plan.forms[0]!.reason = 'trip of c'
  plan.toggle('a')
  plan.toggle('b')
  expect(sent(plan)).toEqual([2, 'abc', ['trip of a', 'trip of b', 'trip of c']])
})

it('shows an empty trip for somebody else after a whole group was removed', () => {
  const plan = planOf('a', 'b')
  plan.isTogether = true
  plan.keepOnly([])
  plan.toggle('c')
  // "c" was not in the removed group, so its trip must not reappear here.
  expect(sent(plan)).toEqual([1, 'c', ['']])
})

it('sends the legs of a trip, each of which ends where the next one begins', () => {
  const plan = planOf('a')
  const form = plan.forms[0]!
  // A trip keeps at least one leg: this call removes none, and the two additions make three.
  reduceTransit(form)
  addTransit(form)
  addTransit(form)
  Object.assign(form.legs[0]!, { from: chain('p', 'c', 'a'), tripType: '火车', tripNumber: 'K12' })
  Object.assign(form.legs[1]!, { from: chain('q'), tripType: '无', tripNumber: '搭车' })
  Object.assign(form.legs[2]!, { from: chain('gone'), tripType: '飞机' })
  // Drops the last leg, the one from "gone", so the second leg now ends at the destination.
  reduceTransit(form)
  Object.assign(form, { destination: chain('1', '2', '3', '4', '5'), startDate: '2022-03-05', arrivalDate: '2022-03-06' })

  // The first leg ends at "q", where the second begins. That place has only a province, so
  // `endCity` is empty. Months count from 0 in `Date.UTC`: 2 is March.
  expect(returnRequest(plan, persons).toObject().tripsList).toMatchObject([{
    startDate: { seconds: Date.UTC(2022, 2, 5) },
    arrivalDate: { seconds: Date.UTC(2022, 2, 6) },
    tripsdetailList: [
      { orderSort: 0, tripNumber: 'K12', beginProvince: 'p', beginCity: 'c', beginArea: 'a', beginCountry: '', beginAreaCode: '', endProvince: 'q', endCity: '' },
      { orderSort: 1, tripNumber: '搭车', beginProvince: 'q', endProvince: '1', endCity: '2', endArea: '3', endCountry: '4', endAreaCode: '5' },
    ],
  }])
})

// Equal places count only if they are known down to the village: "1234" ends with the town, where
// two different villages are still possible.
it.each([
  // One digit for each level of a place: province, city, county, town, village.
  ['12345', '12345', true],
  ['12345', '12346', false],
  ['1234', '1234', false],
  ['', '12345', false],
])('a trip from %s to %s ends in the village where it begins: %s', (from, to, isNone) => {
  const form = planOf('a').forms[0]!
  form.legs[0]!.from = chain(...from)
  form.destination = chain(...to)
  expect(endsWhereItBegins(form)).toBe(isNone)
})

// Arriving on the day of departure is allowed, and an empty start date is not reported as too
// late.
it.each([['2022-03-05', true], ['2022-03-06', false], ['', true]])('accepts the start date "%s" for an arrival on 2022-03-05: %s', (startDate, may) => {
  expect(arrivesInTime({ ...planOf('a').forms[0]!, startDate, arrivalDate: '2022-03-05' })).toBe(may)
})
