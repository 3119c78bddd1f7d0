/*
 * Tests who may create, read and change a loan application and its sections, through the two loan
 * clients and against the seeds. `seeded` supplies an application at a given stage with its
 * applicant's phone, which serves as the login name. Code 7 marks a caller without the right, code
 * 9 an application whose state forbids the call.
 */
import { StringValue } from '@proto/types'
import { Empty, XyItemBaseInfo, XySubjectAssetFileList, XySubjectCounterGuaranteeList } from '@proto/xyloan/application'
import { XyloanExtraPromiseClient, XyloanPromiseClient } from '@proto/xyloan/client'
import { XySubjectCounterGuaranteeReq } from '@proto/xyloan/counter-guarantee'
import { XySubjectManage } from '@proto/xyloan/operating-data'
import { afterAll, beforeEach, expect, it } from 'vitest'
import { startPlatform } from '../testing'
import { accountOf, userOf } from '../users'
import { villagerOf } from '../zara/villagers'
import { subjectOf } from './records'
import { assets, counterGuarantees, operatingData } from './sections'
import { seeded } from './seeds'

const { platform, as, close } = await startPlatform()
beforeEach(() => platform.reset())
afterAll(close)

const extra = (name: string) => as(name, XyloanExtraPromiseClient)
const plain = (name: string) => as(name, XyloanPromiseClient)
/**
 * The overrides come last, so a test can add fields such as `itemId` or `itemState` to an
 * otherwise complete form.
 */
const application = (xyItem = {}) => XyItemBaseInfo.from({ xyItem: { applySubject: '个人', applyAmount: '50000', ...xyItem }, xySubject: { subjectName: '王春生' } })

it('accepts only one running application per user, and ignores fields that only the staff may set', async () => {
  const { xyItem } = (await extra('test4').saveItemBaseInfo(application({ itemState: '19', assureApprovalAmount: '50000' }))).toObject()
  // `saveApplication` copies only the applicant's own fields, so neither the sent state nor the
  // approved amount is stored.
  expect([xyItem!.itemState, xyItem!.assureApprovalAmount]).toEqual(['', undefined])
  await expect(extra('test4').saveItemBaseInfo(application())).rejects.toMatchObject({ code: 9 })
  // With an `itemId` the check for a running application is skipped and ownership decides, hence 7
  // and not 9.
  await expect(extra('test5').saveItemBaseInfo(application({ itemId: xyItem!.itemId }))).rejects.toMatchObject({ code: 7 })

  // After a loan has been released from the guarantee, the applicant can apply again and still sees the old loan.
  const former = extra(seeded('released').phone)
  await former.saveItemBaseInfo(application())
  // The new application has no loan yet, and `getLoanRecord` leaves such applications out. The
  // first entry is therefore the released one.
  expect((await former.getLoanRecord(new Empty())).toObject().itemloanrecordList[0]!.loanrecord!.loandtosList).not.toEqual([])
})

it('lets only the chosen bank change the counter-guarantees during its review, and hides the application from other villagers', async () => {
  const { item, phone } = seeded('bankFirst')
  const { subjectId } = subjectOf(item)
  await expect(plain('test4').findXySubjectCounterGuaranteeList(XySubjectCounterGuaranteeReq.from({ subjectId }))).rejects.toMatchObject({ code: 7 })
  await expect(extra('test4').getAddCredit(StringValue.of(item.itemId!.value))).rejects.toMatchObject({ code: 7 })
  // The applicant gets 9, not 7: the application is their own, but it has been submitted and is
  // locked.
  await expect(plain(phone).saveXySubjectManage(XySubjectManage.from({ subjectId, manageType: '惠农情况' }))).rejects.toMatchObject({ code: 9 })

  // This is the stored row itself, so the last line of the test sees the bank's change without
  // another lookup.
  const counter = counterGuarantees.where({ subjectId }).all[0]!
  const amend = (name: string, change: object) => extra(name).saveSubjectCounterGuaranteeList(XySubjectCounterGuaranteeList.from({ listList: [{ ...counter, ...change }] }))
  // Even an unchanged save is denied, because this reviewer works for a bank that the applicant
  // has not chosen.
  await expect(amend('Harlu商银行初审', {})).rejects.toMatchObject({ code: 7 })
  // Another applicant tries to take over this counter-guarantee: they send its id with their own `subjectId`.
  await expect(amend(seeded('sentBack').phone, { subjectId: subjectOf(seeded('sentBack').item).subjectId })).rejects.toMatchObject({ code: 7 })
  await amend('农信社初审', { counterName: '周建国' })
  expect(counter.counterName).toBe('周建国')
})

it('deletes the stored assets that the applicant has removed from the form, but none if the form had not loaded them', async () => {
  const { item, phone } = seeded('sentBack')
  const { subjectId } = subjectOf(item)
  // `houses.all` is read again after each save and shows the rows stored at that moment.
  const houses = assets.where({ subjectId, assetType: '房产' })
  const save = (...list: object[]) => extra(phone).saveSubjectAsset(XySubjectAssetFileList.from({ listList: list.map(one => ({ xysubjectasset: { subjectId, assetType: '房产', ...one } })) }))

  // Neither entry carries an id, as from a form that had not loaded the stored house. Nothing is
  // deleted: one seeded house plus two new ones makes three.
  await save({ addressMinute: '二' }, { addressMinute: '三' })
  expect(houses.all).toHaveLength(3)
  // Sends back only the third house with its id, so the other two count as removed from the form.
  await save(houses.all[2]!)
  expect(houses.all.map(house => house.addressMinute)).toEqual(['三'])
  // Saving houses must leave assets of other types alone.
  expect(assets.where({ subjectId, assetType: '农业资产' }).all).toHaveLength(1)

  await plain(phone).saveXySubjectManage(XySubjectManage.from({ subjectId, manageType: '经营基础', mainBusiness: '养殖' }))
  // Matching against a list of one also proves that no second row was stored for this
  // `manageType`.
  expect(operatingData.where({ subjectId, manageType: '经营基础' }).all).toMatchObject([{ mainBusiness: '养殖' }])
})

it('shows villagers only their own land', async () => {
  const number = StringValue.of(villagerOf(userOf(accountOf('test4')))!.paperNumber)
  const areasSeenBy = async (name: string) => {
    const { ownLandArea, landMoveArea } = (await extra(name).getZaraLandInfo(number)).toObject()
    // A missing area is undefined and is filtered out, so a caller who may not see the land yields
    // [].
    return [ownLandArea, landMoveArea].filter(Boolean)
  }
  expect(await areasSeenBy('test4')).not.toEqual([])
  // `getZaraLandInfo` does not refuse here; it answers as if there were no land.
  expect(await areasSeenBy('test5')).toEqual([])
})
