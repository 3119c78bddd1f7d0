/*
 * Answers queries about the subsidy payments of one person and verifies a user by bank card. Both
 * queries first turn the requested `idCard` into a payee through `paymentsTo`, then shape each
 * payment with `detailOf` or `entryOf`, which take the payee's personal data from `seenBy` so that
 * the reply depends on who asks. Verification is handed to `verifyByCard`. When the platform
 * starts, two sample users are printed for trying this out.
 */
import type { User } from '../users'
import type { Payment } from './payments'
import { yktAppService } from '@proto/yktapp/service'
import { cast, newcomer } from '../cast'
import { placeName } from '../county'
import { denied, Failure } from '../failure'
import { bankCards } from '../identities'
import { verifyByCard } from '../nbapp/identity'
import { serve } from '../serve'
import { printAtStart } from '../settings'
import { mayRead, numberFor, seenBy } from './access'
import { allPayments, stateOf, sum } from './payments'

/** Returns all payments to a person. `idCard` is the identity number or, for users who may not see it, a substitute. */
function paymentsTo(idCard: string, user: User) {
  // Compares the number as this user would see it, so a substitute taken from an earlier reply
  // finds the same payee again. The set avoids working it out once for each payment.
  const payee = [...new Set(allPayments().map(row => row.payee))].find(payee => numberFor(user, payee) === idCard)
  // If nobody matched, `payee` is undefined and equals no row's payee, so the result is an empty
  // list.
  return allPayments().filter(row => row.payee === payee)
}

function detailOf(payment: Payment, user: User) {
  const { item, batch, payee, due } = payment
  return {
    ...seenBy(user, payee),
    gander: payee.gender === '1' ? '男' : '女',
    areaName: placeName(payee.area),
    rebateName: item.rebateParentName,
    bonusName: batch.bonusName,
    organName: item.organName,
    bonusMoney: due.toFixed(2),
    issState: stateOf(payment),
  }
}

function entryOf(payment: Payment, user: User) {
  // `paid` is a number, and zero leaves the issue date empty in the entry below.
  const { subItem, batch, payee, due, paid } = payment
  return {
    ...subItem,
    ...batch,
    issuesStatus: stateOf(payment),
    issueDate: paid ? batch.issueDate : '',
    rebateStandard: subItem.standard?.toFixed(2),
    payTotalAmount: due.toFixed(2),
    paySuccessAmount: paid.toFixed(2),
    bankType: payee.bankType,
    // Show the last digits to members of the household, so that they can tell their cards apart.
    bankCard: seenBy(user, payee).bankCard || `${payee.bankCard.slice(0, 4)}***********${payee.bankCard.slice(-4)}`,
  }
}

printAtStart((site) => {
  // The label must match an entry of the cast exactly, or reading `person` throws.
  const { mobilePhone, realName, paperNumber, area } = cast.find(({ label }) => label === '村民（未实名认证）')!.person
  return [
    `The one-card payments as an app of their own: ${site}/#/packages/tavlo-ykt-app/pages/index`,
    `  ${newcomer.mobilePhone}  a verified villager without a household`,
    `  ${mobilePhone}  has yet to verify their identity: ${realName}, ${paperNumber}, ${placeName(area)}, card ${bankCards.get(paperNumber).bankCard}`,
  ].join('\n')
})

export default serve(yktAppService, {
  getBonusDetailInfo({ bonusId, idCard }, { user }) {
    const payments = paymentsTo(idCard, user)
    const main = payments.find(({ batch }) => batch.bonusId === bonusId)
    // An unknown `idCard` ends here too, because its list of payments is empty.
    if (!main)
      throw new Failure(5, '记录不存在或已删除')
    // Compares objects, not batch ids: just the payment shown as the main one is left out.
    const others = payments.filter(other => other !== main).map(other => detailOf(other, user))
    return {
      bonusDetailInfoRes: detailOf(main, user),
      bonusDetailListRes: others.length ? { bonusDetailInfoResList: others } : undefined,
    }
  },

  /** A person's payments in all areas: the area in the request is ignored. */
  getOwnBonusQuery({ idCard }, { user }) {
    const payments = paymentsTo(idCard, user).filter(({ payee }) => mayRead(user, payee))
    // The names differ by one letter: `issuedAmountSum` is what is due, `issuesAmountSum` what has
    // been paid.
    return {
      bonusListSize: String(payments.length),
      issuedAmountSum: sum(payments, 'due').toFixed(2),
      issuesAmountSum: sum(payments, 'paid').toFixed(2),
      ownBonusResList: payments.map(payment => entryOf(payment, user)),
    }
  },

  addPersonMessage(req, { user }) {
    if (req.userId !== user.userId)
      throw denied()
    const isWhole = [req.realName, req.idCard, req.area, req.bankType, req.bankCard].every(Boolean)
    // `verifyByCard` runs only if the five fields are filled in. A refusal is a text for the user
    // and goes back in a normal reply, not as a failure.
    const refusal = isWhole ? verifyByCard(req, user) : '请填写完整的身份信息和银行卡信息'
    return { isSuccess: !refusal, addMessage: refusal || '认证成功' }
  },
})
