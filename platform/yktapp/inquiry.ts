/*
 * Answers the app's queries about subsidy payments by filtering the rows with `paymentsFor` and
 * then grouping, counting and summing them. Nothing is stored here, so the figures of all queries
 * agree as long as they start from the same rows. Amounts leave as strings in units of 10,000
 * yuan, except in the list of payees, which shows yuan.
 */
import type { Payment } from './payments'
import { yktAppService } from '@proto/yktapp/service'
import { areaName } from '../county'
import { serve } from '../serve'
import { numberFor } from './access'
import { batchState } from './catalogue'
import { areaAsked, paymentsFor, sum } from './payments'

/** Groups payments by a key. The groups come in the order of their first payments. */
function groupsOf(rows: Payment[], key: (row: Payment) => unknown) {
  // A `Set` keeps insertion order and compares objects by identity, so grouping by `row.batch`
  // works because the rows of a batch share one object. No group is ever empty, which is why
  // callers may read `rows[0]!`.
  return Array.from(new Set(rows.map(key)), value => rows.filter(row => key(row) === value))
}

const count = (rows: Payment[], key: (row: Payment) => unknown) => new Set(rows.map(key)).size

/**
 * Four decimals keep whole yuan exact: 400 becomes "0.0400".
 */
const inWan = (yuan: number) => (yuan / 10_000).toFixed(4)
function amountsOf(rows: Payment[]) {
  return { payTotalAmount: inWan(sum(rows, 'due')), paySuccessAmount: inWan(sum(rows, 'paid')) }
}

function progressOf(rows: Payment[]) {
  const paid = sum(rows, 'paid')
  // A group with 0 of 800 yuan paid is not issued, with 400 issuing, with 800 issued.
  return paid === sum(rows, 'due') ? batchState.issued : paid ? batchState.issuing : batchState.notIssued
}

function summaryOf(rows: Payment[]) {
  // The state covers all batches of a sub-item within the filtered rows, so one paid and one
  // unpaid batch together count as issuing.
  const states = groupsOf(rows, row => row.subItem).map(progressOf)
  const subItemsIn = (state: string) => states.filter(other => other === state).length
  // Area codes nest: 990121100201 is a village in town 990121100 and county 990121.
  // `disPersonCount` counts a payee once, `personCount` counts every payment.
  return {
    bonuCountyCount: String(count(rows, row => row.payee.area.slice(0, 6))),
    coverTown: count(rows, row => row.payee.area.slice(0, 9)),
    coverVill: count(rows, row => row.payee.area),
    disPersonCount: count(rows, row => row.payee),
    personCount: rows.length,
    rebatesCount: count(rows, row => row.item),
    rebateCount: states.length,
    issuedCount: subItemsIn(batchState.issued),
    issuingCount: subItemsIn(batchState.issuing),
    issuesCount: subItemsIn(batchState.notIssued),
    organCount: count(rows, row => row.item.organId),
    ...amountsOf(rows),
  }
}

function listBy(level: 'item' | 'subItem', payments: Payment[]) {
  // At item level the second spread is `false` and adds nothing.
  const bonusInfoResList = groupsOf(payments, row => row[level]).map(rows => ({
    ...rows[0]!.item,
    ...level === 'subItem' && rows[0]!.subItem,
    ...amountsOf(rows),
    personCount: String(rows.length),
    rebateCount: String(count(rows, row => row.subItem)),
  }))
  return { bonusInfoResList }
}

export default serve(yktAppService, {
  getAreaName: ({ areaCode }) => ({ areaName: areaName(areaAsked(areaCode)) }),
  getOrganByArea: req => ({
    organResList: groupsOf(paymentsFor(req), row => row.item.organId).map(rows => rows[0]!.item),
  }),
  getBonusQueryInfo: req => summaryOf(paymentsFor(req)),

  getRebatesList: req => listBy('item', paymentsFor(req)),
  getBonuInfoList: req => listBy('item', paymentsFor(req)),
  /** Returns the sub-items of one item. Here `rebateId` is that item's id, in all other methods that of a sub-item. */
  getRebatesChildList: ({ areaCode, rebateId }) => listBy('subItem', paymentsFor({ areaCode, rebateParent: rebateId })),
  getBonuChildInfoList: req => listBy('subItem', paymentsFor(req)),

  getBonuQuery({ areaCode, rabateId }) {
    // `paymentsFor` ignores empty ids, so without this check a missing id would return the batches
    // of every subsidy.
    const batches = groupsOf(rabateId ? paymentsFor({ areaCode, rebateId: rabateId }) : [], row => row.batch)
    return {
      bonusListSize: String(batches.length),
      ownBonusResList: batches.map(rows => ({
        ...rows[0]!.batch,
        ...amountsOf(rows),
        rebatePersonCount: String(rows.length),
        issuesRatio: `${Math.round(rows.filter(row => row.paid).length / rows.length * 100)}%`,
      })),
    }
  },

  /** Shows everybody the names of all payees and their amounts, because the village's notice board shows them too. */
  getBonusQueryList(req, { user }) {
    // Without a batch id the filter would match every payment in the area, so the answer stays
    // empty instead.
    const rows = req.bonusId ? paymentsFor(req) : []
    return {
      bonusQueryRes: summaryOf(rows),
      bonusQueryInfoResList: rows.map(({ payee, due }) => ({
        bonusTown: areaName(payee.area.slice(0, 9)),
        bonusVill: areaName(payee.area),
        realName: payee.realName,
        idCard: numberFor(user, payee),
        bonusMoney: due.toFixed(2),
      })),
    }
  },
})
