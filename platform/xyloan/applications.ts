// The applicant's part of a loan: real name, application, progress and former loans.
import type { XyItemBaseInfo } from '@proto/xyloan/application'
import type { User } from '../users'
import type { Item } from './records'
import { applicant } from '@codes/xyloan'
import { XyCertificationDto } from '@proto/xyloan/certification'
import { xyloanExtraService } from '@proto/xyloan/service'
import { at, now } from '../clock'
import { areasBelow } from '../county'
import { Failure } from '../failure'
import { isIdentityNumber } from '../identity-number'
import { serve } from '../serve'
import { setSettings } from '../settings'
import { table } from '../table'
import { parcels, sumArea } from '../zara/land'
import { villagerOf } from '../zara/villagers'
import { editableItem, isApplicant, itemsOf, mayRead, readableItem, runningItemOf } from './access'
import { filesOf, replaceFiles } from './files'
import { amountIn, big, cents, decimal, sum } from './money'
import { partnerBanks } from './projects'
import { items, loansOf, subjectOf, subjects } from './records'
import { assets, counterGuarantees, operatingData } from './sections'

const certifications = table('loanCertifications', XyCertificationDto)

const baseInfoOf = (item: Item) => ({ xyItem: item, xySubject: subjectOf(item), files: filesOf(item.itemId) })

function sectionsOf(item: Item) {
  const own = { subjectId: subjectOf(item).subjectId }
  return {
    assetlist: { listList: assets.where(own).all },
    managelist: { listList: operatingData.where(own).all },
    counters: counterGuarantees.where(own).all,
  }
}

function saveApplication(user: User, { xyItem, xySubject, files }: XyItemBaseInfo.AsObject) {
  if (!xyItem || !xySubject?.subjectName || !Object.values<string>(applicant).includes(xyItem.applySubject))
    throw new Failure(3, '申请信息不完整')
  amountIn(xyItem.applyAmount, '申请金额', { most: { value: '3440000' }, name: '344万元' })
  if (!xyItem.itemId?.value && runningItemOf(user))
    throw new Failure(9, '您有未结束的贷款，请解保后再次申请!')
  const item = xyItem.itemId?.value
    ? editableItem(user, xyItem.itemId)
    : items.add({ userId: { value: user.userId }, applyDate: at() })

  // Copy only the applicant's own fields. The state and the approved amounts are set by the workflow.
  const { applySubject, applyAmount, lifeTime, loanUseId, loanUse } = xyItem
  const { paymentMethod, paymentSource, haveLoan, loanBank } = xyItem
  Object.assign(item, {
    applySubject,
    applyAmount,
    lifeTime,
    loanUseId,
    loanUse,
    paymentMethod,
    paymentSource,
    haveLoan,
    loanBank,
    subjectName: xySubject.subjectName,
  })
  const subject = subjectOf(item) ?? subjects.add({})
  Object.assign(subject, { ...xySubject, subjectId: subject.subjectId, itemId: item.itemId })
  replaceFiles({ item, id: item.itemId, user }, files)
  return item
}

/**
 * Whether the user may see the land of the person with this identity number: only the user's own land, and that of
 * applicants whose applications they review. The user's own application does not count, because they can type anybody's
 * identity number into it.
 */
function maySeeLandOf(user: User, idCard: string) {
  const reviews = (item: Item) =>
    !isApplicant(user, item) && mayRead(user, item) && subjectOf(item).peopleIdNo === idCard
  return !!idCard && (villagerOf(user)?.paperNumber === idCard || items.all.some(reviews))
}

const contractsEnd = 2058

serve(xyloanExtraService, {
  addXyUserReal(req, { user }) {
    if (!req.name || !req.idNo || (req.idiType === '身份证' && !isIdentityNumber(req.idNo)))
      throw new Failure(3, '姓名或证件号不正确')
    certifications.delete(user.userId)
    certifications.add({ ...req, userId: { value: user.userId } })
    return req
  },

  getRuntimeItem(_, { user }) {
    const item = runningItemOf(user)
    return item ? baseInfoOf(item) : {}
  },

  saveItemBaseInfo: (req, { user }) => baseInfoOf(saveApplication(user, req)),

  getAddCredit({ value }, { user }) {
    const item = readableItem(user, value)
    return { baseinfo: baseInfoOf(item), ...sectionsOf(item) }
  },

  /** Estimates the credit limit: 20% of the requested amount, and 10% more for each completed section, up to 100%. */
  getLimitAssess({ value }, { user }) {
    const item = readableItem(user, value)
    const { assetlist, managelist, counters } = sectionsOf(item)
    const filled = new Set(assetlist.listList.map(one => one.assetType)).size
      + managelist.listList.length
      + Math.sign(counters.length)
    return cents(big(item.applyAmount).times(Math.min(2 + filled, 10)).div(10))
  },

  getZaraLandInfo({ value }, { user }) {
    const land = maySeeLandOf(user, value) ? parcels.where({ idCard: value }).all : []
    const [own, moved] = [land.filter(parcel => !parcel.transfer), land.filter(parcel => parcel.transfer)]
    const yearsUntil = (end: number) => Math.max(end - new Date(now()).getFullYear(), 0)
    return {
      ...own.length && { ownLandArea: { value: sumArea(own) }, ownLandYear: yearsUntil(contractsEnd) },
      ...moved.length && {
        landMoveArea: { value: sumArea(moved) },
        landMoveYear: yearsUntil(Math.max(...moved.map(({ transfer }) => transfer!.since + transfer!.years))),
      },
    }
  },

  /**
   * Returns the progress of the current application or, if there is none, of the last one, so that the applicant
   * learns of a refusal.
   */
  getApplyProgress(_, { user }) {
    const item = runningItemOf(user) ?? itemsOf(user)[0]
    return item ? { item, list: { resultsList: loansOf(item) } } : {}
  },

  getLoanAmountSum(_, { user }) {
    const paid = itemsOf(user).flatMap(loansOf).filter(loan => loan.loanState)
    return decimal(sum(paid.map(loan => loan.loanAmount)))
  },

  /**
   * The user's applications with their loans, the latest first. The app shows only the loans of the first application
   * in the reply. So leave out applications without a loan: a new one would hide the earlier loans.
   */
  getLoanRecord: (_, { user }) => ({
    itemloanrecordList: itemsOf(user)
      .filter(item => loansOf(item).length)
      .map(item => ({ item, loanrecord: { loandtosList: loansOf(item) } })),
  }),
})

function namesBelow<Below>(code: string, below: (code: string) => Below) {
  return Object.fromEntries(
    areasBelow(code)
      .filter(area => areasBelow(area.code).length)
      .map(area => [area.name, below(area.code)]),
  )
}

setSettings({
  loanContacts: [
    ...partnerBanks.map(bank => ({ name: bank.organName, tel: bank.description })),
    { name: 'Brenmark担保', tel: '0990-6628810' },
  ],
  loanRegions: namesBelow('', province => namesBelow(province, city => areasBelow(city).map(county => county.name))),
})
