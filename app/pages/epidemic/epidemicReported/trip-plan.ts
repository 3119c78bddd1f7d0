import type { AreaChain } from '../area-chain'
import { isSame } from '@kit/records'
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
function blankForm(personId: string): TripForm {
  return { personId, reason: '', legs: [blankLeg()], destination: [], startDate: '', arrivalDate: '' }
}
const isBlank = (form: TripForm) => isSame(form, blankForm(form.personId))

/**
 * A report about people who return to the village, with their trips. There is a form for each person, so nobody can be
 * reported without a trip.
 */
export class TripPlan {
  /** One form for each person, in the order in which the people were selected. */
  forms: TripForm[] = []
  /**
   * The trip of people who travel together, after the person in whose form it was typed has been removed. Until then,
   * it is the first form.
   */
  private groupForm?: TripForm
  private areTogether = false
  /**
   * The forms of people who were removed. If the user selects a person again, for example after a wrong tap, the typed
   * trip is still there.
   */
  removedForms = new Map<string, TripForm>()

  get personIds() {
    return this.forms.map(form => form.personId)
  }

  get isTogether() {
    return this.areTogether
  }

  set isTogether(areTogether) {
    if (areTogether === this.areTogether)
      return
    this.areTogether = areTogether
    // Everybody's own trip is shown again. If the first person has none yet, they get that of the group.
    const [first] = this.forms
    if (first && this.groupForm && isBlank(first)) {
      this.forms[0] = {
        ...this.groupForm,
        personId: first.personId,
        legs: this.groupForm.legs.map(leg => ({ ...leg })),
      }
    }
    this.groupForm = undefined
  }

  /** The forms that the user fills in: only one if the people travel together. */
  get shownForms() {
    return this.isTogether && this.forms.length ? [this.groupForm ?? this.forms[0]!] : this.forms
  }

  toggle(personId: string) {
    const index = this.personIds.indexOf(personId)
    if (index < 0) {
      const former = this.removedForms.get(personId)
      // After everybody was removed, somebody else begins a new trip.
      if (!former && !this.forms.length)
        this.groupForm = undefined
      return void this.forms.push(former ?? blankForm(personId))
    }
    const [form] = this.forms.splice(index, 1)
    this.removedForms.set(personId, form!)
    if (this.isTogether && index === 0 && this.forms.length && !isBlank(form!))
      this.groupForm ??= form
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

/**
 * Whether the trip ends in the village where it begins. False for two villages of the same town, and for places
 * without a village.
 */
export function endsWhereItBegins({ legs, destination }: TripForm) {
  const { village } = levelsOf(destination)
  return !!village && village === levelsOf(legs[0]!.from).village
}

export const arrivesInTime = ({ startDate, arrivalDate }: TripForm) => arrivalDate >= startDate
