import type { AreaChain } from '../area-chain'
import { levelsOf } from '../area-chain'

/** It ends where the next one begins, the last one at the destination. */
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

/** Who returns, and how. To be on the report is to have a form: so nobody can go out without a trip. */
export class TripPlan {
  /** In the order in which their persons were checked. */
  forms: TripForm[] = []
  isTogether = false

  get personIds() {
    return this.forms.map(form => form.personId)
  }

  /** Those to be filled in: for a group only the first. */
  get shownForms() {
    return this.isTogether ? this.forms.slice(0, 1) : this.forms
  }

  toggle(personId: string) {
    const index = this.personIds.indexOf(personId)
    if (index < 0)
      return void this.forms.push(blankForm(personId))
    const [form] = this.forms.splice(index, 1)
    // The group's trip stays with those who still make it.
    if (this.isTogether && index === 0 && this.forms[0])
      this.forms[0] = { ...form!, personId: this.forms[0].personId }
  }

  /** Takes off the report whoever is not among these. */
  keepOnly(personIds: string[]) {
    this.personIds.filter(id => !personIds.includes(id)).forEach(id => this.toggle(id))
  }

  setTogether(isTogether: boolean) {
    this.isTogether = isTogether
    if (isTogether)
      this.forms = this.forms.map((form, index) => index ? blankForm(form.personId) : form)
  }
}

export function addTransit(form: TripForm) {
  form.legs.push(blankLeg())
}

export function reduceTransit(form: TripForm) {
  if (form.legs.length > 1)
    form.legs.pop()
}

/** Only a village is one place: within a town or a county one can travel. */
export function endsWhereItBegins({ legs, destination }: TripForm) {
  const { village } = levelsOf(destination)
  return !!village && village === levelsOf(legs[0]!.from).village
}

export const arrivesInTime = ({ startDate, arrivalDate }: TripForm) => arrivalDate >= startDate
