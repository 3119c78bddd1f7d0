import type { Item, SubItem } from './catalogue'
import { cast, newcomer } from '../cast'
import { areaName, COUNTY } from '../county'
import { bankCards } from '../identities'
import { stableId } from '../ids'
import { people } from '../people'
import { randomFrom } from '../random'
import { batchState, items } from './catalogue'

export interface Payee {
  realName: string
  gender: string
  idCard: string
  familyNo: string
  area: string
  bankType: string
  bankCard: string
}

export interface Batch { bonusId: string, bonusName: string, issueDate: string, issuesStatus: string }

/** The amount that one person gets in one batch. */
export interface Payment {
  item: Item
  subItem: SubItem
  batch: Batch
  payee: Payee
  /** In whole yuan, because the app shows amounts in units of 10,000 yuan with four decimals. */
  due: number
  paid: number
}

const LARGEST_BATCH = 40

function seed() {
  const random = randomFrom(1801)
  const residents = [...people, { ...newcomer, age: 45, familyNo: '' }].map((person, index) => {
    const card = bankCards.peek(person.paperNumber)
    const account = {
      bankType: card?.bankName ?? '农商银行',
      bankCard: card?.bankCard ?? `6230${person.area}${String(index).padStart(3, '0')}`,
    }
    return { ...person, ...account, idCard: person.paperNumber }
  })
  const households = [
    '',
    ...cast.filter(({ label }) => ['村民', '村民（二）'].includes(label)).map(({ person }) => person.familyNo),
  ]

  /**
   * Chooses the payees at random, but prefers the households and the village of users whose accounts `npm start`
   * prints, so that these users see payments.
   */
  function payeesOf({ ages: [from, to], standard }: SubItem) {
    const entitled = residents.filter(({ age }) => age >= from && age <= to)
    const own = entitled.filter(({ familyNo }) => households.includes(familyNo) && (standard || random.chance(0.4)))
    const neighbours = entitled.filter(({ area }) => area === newcomer.area)
    const others = Array.from({ length: random.between(25, LARGEST_BATCH - own.length) }, (_, index) =>
      random.pick(index % 4 || !neighbours.length ? entitled : neighbours))
    return entitled.filter(person => own.includes(person) || others.includes(person))
  }

  return items.flatMap(item => item.subItems.flatMap((subItem) => {
    const payees = payeesOf(subItem)
    return subItem.batches.flatMap((issuesStatus, index) => {
      const batch = {
        bonusId: stableId('bonus', subItem.rebateId, index),
        bonusName: `${subItem.rebateName}第${index + 1}批`,
        issueDate: issuesStatus === batchState.notIssued ? '' : `2021-0${index + 4}-${random.between(10, 28)}`,
        issuesStatus,
      }
      return payees.map((payee, place): Payment => {
        const due = subItem.standard ?? random.between(12, 160) * 10
        const isPaid = issuesStatus === batchState.issued || (issuesStatus === batchState.issuing && place % 3 > 0)
        return { item, subItem, batch, payee, due, paid: isPaid ? due : 0 }
      })
    })
  }))
}

let payments: Payment[] | undefined

/** All payments. Every list and sum is calculated from them, and they never change. */
export const allPayments = () => payments ??= seed()

/** The area in a request, or the county if the code is unknown. */
export const areaAsked = (areaCode: string) => areaName(areaCode) ? areaCode : COUNTY

interface Filter { areaCode: string, organId?: string, rebateParent?: string, rebateId?: string, bonusId?: string }

/** Returns the payments in an area that have the given ids. Empty ids are ignored. */
export function paymentsFor({ areaCode, organId, rebateParent, rebateId, bonusId }: Filter) {
  const area = areaAsked(areaCode)
  const fits = (wanted: string | undefined, id: string) => !wanted || wanted === id
  return allPayments().filter(({ item, subItem, batch, payee }) =>
    payee.area.startsWith(area)
    && fits(organId, item.organId)
    && fits(rebateParent, item.rebateParentId)
    && fits(rebateId, subItem.rebateId)
    && fits(bonusId, batch.bonusId),
  )
}

export const sum = (rows: Payment[], amount: 'due' | 'paid') => rows.reduce((total, row) => total + row[amount], 0)

export const stateOf = ({ paid, batch }: Payment) => paid ? batchState.issued : batch.issuesStatus
