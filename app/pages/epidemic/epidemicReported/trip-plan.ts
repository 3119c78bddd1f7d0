import type { AreaChain } from '../area-chain'
import { levelsOf } from '../area-chain'

/** A part of a trip. It ends where the next leg begins, and the last leg at the trip's destination. */
export interface Leg { from: AreaChain, tripType: string, tripNumber: string }

export interface TripForm {
  personId: string
  reason: string
  legs: Leg[]
  destination: AreaChain
  /** "YYYY-MM-DD" */
  startDate: string
  arrivalDate: string
}

const blankLeg = (): Leg => ({ from: [], tripType: '', tripNumber: '' })
const blankForm = (personId: string): TripForm => ({ personId, reason: '', legs: [blankLeg()], destination: [], startDate: '', arrivalDate: '' })

/** A report about people who return to the village, with their trips. There is a form for each person, so nobody can be reported without a trip. */
export class TripPlan {
  /** One form for each person, in the order in which the people were selected. */
  forms: TripForm[] = []
  isTogether = false
  /** The forms of people who were removed. If the user selects a person again, for example after a wrong tap, the typed trip is still there. */
  removedForms = new Map<string, TripForm>()

  get personIds() {
    return this.forms.map(form => form.personId)
  }

  /** The forms that the user fills in: only the first one if the people travel together. */
  get shownForms() {
    return this.isTogether ? this.forms.slice(0, 1) : this.forms
  }

  toggle(personId: string) {
    const index = this.personIds.indexOf(personId)
    if (index < 0) {
      const { legs, ...former } = this.removedForms.get(personId) ?? blankForm(personId)
      return void this.forms.push({ ...former, personId, legs: legs.map(leg => ({ ...leg })) })
    }
    const [form] = this.forms.splice(index, 1)
    this.removedForms.set(personId, form!)
    // The first form contains the trip of the whole group, so it becomes that of the next person. If the removed person is selected again, they get a copy of it with all later changes.
    if (this.isTogether && index === 0 && this.forms[0])
      this.forms[0] = Object.assign(form!, { personId: this.forms[0].personId })
  }

  /** Removes everybody from the report who is not in `personIds`. */
  keepOnly(personIds: string[]) {
    this.personIds.filter(id => !personIds.includes(id)).forEach(id => this.toggle(id))
  }
}

export function addTransit(form: TripForm) {
  form.legs.push(blankLeg())
}

export function reduceTransit(form: TripForm) {
  if (form.legs.length > 1)
    form.legs.pop()
}

/** Whether the trip ends in the village where it begins. False for two villages of the same town, and for places without a village. */
export function endsWhereItBegins({ legs, destination }: TripForm) {
  const { village } = levelsOf(destination)
  return !!village && village === levelsOf(legs[0]!.from).village
}

export const arrivesInTime = ({ startDate, arrivalDate }: TripForm) => arrivalDate >= startDate
