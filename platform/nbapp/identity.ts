import type { User } from '../users'
import { subsidyRole } from '@codes/nbapp'
import { nbAppService } from '@proto/nbapp/service'
import { cast } from '../cast'
import { areaName, placeName, PROVINCE } from '../county'
import { Failure } from '../failure'
import { bankCards, identities, identityOf, isHeldByAnother, verify, villagerNamed } from '../identities'
import { serve } from '../serve'
import { printAtStart } from '../settings'
import { table } from '../table'

interface BoundCard {
  userId: string
  yktBankName: string
  yktBankCard: string
  yktBankKhh: string
  yktBankRemark: string
}

/** The bank cards that users have entered on the page "一卡通卡绑定" for the one-card payments. */
const boundCards = table<BoundCard>('boundCards')

/**
 * Finds the bank card of the person with this name, identity number and area. Returns undefined if the person belongs
 * to another user's account.
 */
function cardOf({ realName, idCard, area }: { realName: string, idCard: string, area: string }, user: User) {
  const villager = villagerNamed(realName, idCard)
  return villager?.area.startsWith(area) && !isHeldByAnother(villager, user)
    ? bankCards.peek(villager.paperNumber)
    : undefined
}

/**
 * Verifies a user if they have typed the number of the bank card to which their subsidies are paid. Returns an error
 * text, or '' if it worked.
 */
export function verifyByCard(req: { realName: string, idCard: string, area: string, bankCard: string }, user: User) {
  const card = cardOf(req, user)
  return (identities.peek(user.userId) && '您已完成身份验证，不可更改')
    || (!card && '未查询到银行卡信息')
    || (card?.bankCard !== req.bankCard && '银行卡号与登记的卡号不一致')
    || verify(user, req.realName, req.idCard)
}

function fileOf(user: User) {
  const identity = identities.peek(user.userId)
  const place = identity && (placeName(identity.areaCode) || areaName(identity.areaCode))
  const unit = user.is(subsidyRole.leader)
    ? `${areaName(PROVINCE)}财政厅`
    : user.is(subsidyRole.auditor)
      ? `${areaName(user.area)}农业农村局`
      : ''
  return { realName: user.realName, ...identityOf(user), area: place, areaName: place, unit }
}

printAtStart((site) => {
  const parts = Object.values(subsidyRole).map(role => cast.find(({ roles }) => roles.includes(role))!)
  const { realName, paperNumber, area } = parts.find(({ isVerified }) => isVerified === false)!.person
  return [
    `The farm subsidies as an app of their own: ${site}/#/packages/tavlo-nb-app/views/index`,
    ...parts.map(({ label, person }) => `  ${person.mobilePhone}  ${label}`),
    `  The farmer has yet to verify their identity: ${realName}, ${paperNumber}, ${placeName(area)}, card ${bankCards.get(paperNumber).bankCard}`,
  ].join('\n')
})

export default serve(nbAppService, {
  isPersonMessage: (_, { user }) => fileOf(user),
  myDossiers: (_, { user }) => fileOf(user),

  /** Returns only the last digits of the card, because the user has not yet proved that it is theirs. */
  getPersonMessage(req, { user }) {
    const card = cardOf(req, user)
    if (!card)
      return { searchResult: false, failMessage: '未查询到银行卡信息' }
    const lastCard = card.bankCard.slice(-4)
    return { searchResult: true, bankName: card.bankName, bankCard: `***************${lastCard}`, lastCard }
  },

  addPersonMessage(req, { user }) {
    const refusal = verifyByCard(req, user)
    return refusal
      ? { isSuccess: false, addMessage: refusal }
      : { ...fileOf(user), isSuccess: true, addMessage: '身份验证成功' }
  },

  getYktCard: (_, { user }) => ({ ...boundCards.peek(user.userId), hasMessage: !!boundCards.peek(user.userId) }),

  addYktCard({ yktRemark, ...card }, { user }) {
    if (!identities.peek(user.userId))
      throw new Failure(9, '请先进行认证')
    if (boundCards.peek(user.userId))
      throw new Failure(9, '已绑定银行卡，不可更改')
    if (!card.yktBankName || !card.yktBankKhh || !/^\d{12,19}$/.test(card.yktBankCard))
      throw new Failure(3, '银行卡信息不正确')
    boundCards.add({ userId: user.userId, ...card, yktBankRemark: yktRemark })
    return { result: true }
  },
})
