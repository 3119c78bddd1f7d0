/*
 * Feeds the loan forms to two shared suites and adds one test of its own. `testForms` gets a user,
 * a route, the steps to fill in and send a form, and the method that this calls. `testStored` gets
 * unusual stored values and what the form must send back after a save. The last test makes the
 * same check by hand, because there the save is refused. The data comes from seeded applications
 * at different stages.
 */
import type { Stage } from '@platform/xyloan/seeds'
import { instalments, loansOf, plans } from '@platform/xyloan/records'
import { seeded } from '@platform/xyloan/seeds'
import { xyloanExtraService, xyloanService } from '@proto/xyloan/service'
import { expect, fill, it, platform, press, sees, signIn } from '../app'
import { testForms } from '../form-troubles'
import { long, testStored, uuid } from '../stored-values'
import { fillApplication, fillCollateral, fillPremium, loanPages } from './applicant'

const applicantAt = (stage: Stage) => seeded(stage).phone
/**
 * Takes the first plan of the first loan, so the stage must be one that has both.
 */
const planOf = (stage: Stage) => plans.where({ loanId: loansOf(seeded(stage).item)[0]!.loanId }).all[0]!
/**
 * Looks for an instalment without a proof at each call, so one that has received its proof in the
 * meantime is not chosen again.
 */
const openInstalment = () => instalments.where({ refundId: planOf('disbursed').refundId, haveProofMonth: false }).all[0]!
const done = '提交成功'

testForms({
  'a loan application': {
    as: 'test4',
    route: `${loanPages}/certification/accessCondition`,
    // Starts on the page with the conditions, since the form itself opens from there.
    async fill(page) {
      await press(page, '我符合条件，立即申请')
      await fillApplication(page)
      await press(page, '我已阅读并同意', 'checkbox')
    },
    send: '提交',
    method: 'saveItemBaseInfo',
    done,
  },
  'the house section of an application': {
    as: applicantAt('sentBack'),
    route: `${loanPages}/application/house?status=编辑`,
    // Changes one field. The stored house supplies the others.
    fill: page => fill(page, { 市场估计: '35.5' }),
    send: '提交',
    method: 'saveSubjectAsset',
    done,
  },
  'the premium': { as: applicantAt('pay'), route: `${loanPages}/myloan/pay`, fill: fillPremium, send: '确认并提交', method: 'doPay', done, isFinal: true },
  'a drawdown': {
    as: applicantAt('disbursed'),
    route: `${loanPages}/myloan/loanRecord`,
    // The drawdown form opens from the list of loan records, so opening it is part of filling it
    // in.
    async fill(page) {
      await press(page, '再次支用')
      await fill(page, { 使用金额: '20000' })
    },
    send: '确认',
    method: 'startDrawOn',
    done,
    isFinal: true,
  },
  'a counter-guarantee': {
    as: applicantAt('draft'),
    route: `${loanPages}/application/counterGuarantee`,
    async fill(page) {
      await press(page, '新增抵押物')
      await fillCollateral(page)
    },
    send: '提交',
    method: 'saveSubjectCounterGuaranteeList',
    done,
  },
  'an early repayment': {
    as: applicantAt('disbursed'),
    // A function, so that the id is looked up when the route is needed and not while this table is
    // being built.
    route: () => `${loanPages}/myloan/advanceRepayment?refundId=${planOf('disbursed').refundId!.value}`,
    // The total must fit its parts: 1000 principal + 10 interest = 1010.
    fill: page => fill(page, { 现总还款额: '1010', 还款本金: '1000', 利息: '10' }),
    send: '提交',
    method: 'savePrepayment',
    done,
    isFinal: true,
  },
  'the proof of an instalment': {
    as: applicantAt('disbursed'),
    // Needs an instalment that is still open, hence the lookup at the time of the call.
    route: () => `${loanPages}/myloan/repaymentProof?historyId=${openInstalment().historyId!.value}`,
    // Add no picture. The app recognises a stored proof only by its pictures, so after a lost reply it cannot tell whether this one was stored.
    fill: page => sees(page, '还款金额'),
    send: ['提交', '确定'],
    method: 'uploadRefundProve',
    done,
    cannotVerify: true,
  },
  'the release of a guarantee': {
    as: applicantAt('repaid'),
    // The page takes the ids of both the loan and the application from the URL. They come from the
    // same seeded stage, so they belong together.
    route: () => `${loanPages}/myloan/removeGuarantee?haveSettle=是&loanId=${planOf('repaid').loanId!.value}&itemId=${seeded('repaid').item.itemId!.value}`,
    // There is nothing to type. Waiting for this text makes sure that the form has loaded before
    // it is sent.
    fill: page => sees(page, '结清证明'),
    send: ['提交', '确定'],
    method: 'userStartRemove',
    done,
    isFinal: true,
    cannotVerify: true,
  },
})

const loans = '/packages/tavlo-xyloan-app/pages'
const borrower = seeded('sentBack').phone
/**
 * Values that a form could easily spoil by rounding, converting or replacing them. For example,
 * 5699.999999999999 shown in 万 is 0.57, which would go back as 5700.
 */
const collateral = {
  counterType: '抵押物',
  counterPledgeType: '留置',
  counterName: '王五',
  counterPledgeName: long,
  counterPaperValue: { value: '5699.999999999999' },
  counterMarketValue: { value: '-1.5' },
  counterPledgeRate: { value: '0.6666666666666666' },
  counterPledgeValue: { value: '1.5' },
  counterBuildDate: { seconds: 946_700_000_000, nanos: 0 },
  counterAddress: '旧县',
  counterAddressDetail: long,
  counterBaseInfo: long,
}

// `read` names the method and the answer that fills the form, and `sent` the part of the request
// that must match it. Among the values are '12345678901234567.5', which has more digits than a
// JavaScript number can hold, '12.50', whose last zero a conversion would drop, and '约5', which is
// no number at all.
testStored({
  'a loan application': {
    as: borrower,
    route: `${loans}/application/application?status=编辑`,
    service: xyloanExtraService,
    read: ['getItemBaseInfo', {
      xyItem: { itemId: uuid, applySubject: '个人', applyAmount: { value: '5699.999999999999' }, lifeTime: 7, loanUseId: '02', loanUse: '资金周转', paymentMethod: '随意', paymentSource: long, loanBank: '旧银行', haveLoan: '是' },
      xySubject: { subjectId: uuid, subjectName: '王五', subjectPhone: '13800001234', peopleIdNo: '990121850312123', peopleMaritalStatus: '分居', actualBusinessAddress: '旧县', actualBusinessAddressMinute: long, creditRecord: '不明' },
    }],
    save: ['提交', 'saveItemBaseInfo'],
    sent: {
      xyItem: { applyAmount: { value: '5699.999999999999' }, lifeTime: 7, paymentMethod: '随意', paymentSource: long, loanBank: '旧银行' },
      xySubject: { peopleIdNo: '990121850312123', peopleMaritalStatus: '分居', actualBusinessAddress: '旧县', actualBusinessAddressMinute: long, creditRecord: '不明' },
    },
  },
  'the farm assets of an application': {
    as: borrower,
    route: `${loans}/application/assets?status=编辑`,
    service: xyloanExtraService,
    read: ['findSubjectAssetFileList', { listList: [{ xysubjectasset: { assetId: uuid, ownLandArea: { value: '0.6666666666666666' }, ownLandYear: { value: '-2.5' }, landMoveArea: { value: '12345678901234567.5' }, landMoveYear: { value: '约5' }, agritainmentNum: -3, agritainmentName: long, annualIncome: { value: '5699.999999999999' }, greenhouseArea: { value: '12.50' }, greenhouseNum: 2 } }] }],
    save: ['提交', 'saveSubjectAsset'],
    sent: { listList: [{ xysubjectasset: { ownLandArea: { value: '0.6666666666666666' }, ownLandYear: { value: '-2.5' }, landMoveArea: { value: '12345678901234567.5' }, landMoveYear: { value: '约5' }, agritainmentNum: -3, agritainmentName: long, annualIncome: { value: '5699.999999999999' }, greenhouseArea: { value: '12.50' }, greenhouseNum: 2 } }] },
  },
})

it('the form for a collateral sends the other stored values back unchanged if the user edits only a name', async ({ page, allowedErrors }) => {
  // Saving fails, because the platform refuses the unusual numbers in `collateral`.
  allowedErrors.push(/RpcError/)
  // Adds an id, so the form treats the collateral as a stored one.
  platform.answer(xyloanService, { findXySubjectCounterGuaranteeList: () => ({ resultsList: [{ counterId: uuid, ...collateral }] }) })
  await signIn(page, borrower, `${loans}/application/counterGuarantee?status=编辑`)
  // This field holds `counterName`, so the expected request differs from `collateral` in that
  // value alone.
  await fill(page, { 抵押人: '赵六' })
  await press(page, '提交')
  // Polls the last request instead of waiting for a success message, since none will come. The
  // name stands after the spread so that it replaces the stored one.
  await expect.poll(() => platform.lastRequest(xyloanExtraService, 'saveSubjectCounterGuaranteeList')).toMatchObject({ listList: [{ ...collateral, counterName: '赵六' }] })
})
