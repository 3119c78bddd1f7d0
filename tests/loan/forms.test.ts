import type { Stage } from '@platform/xyloan/seeds'
import { seeded } from '@platform/xyloan/seeds'
import { xyloanExtraService, xyloanService } from '@proto/xyloan/service'
import { fill, press } from '../app'
import { testForms } from '../form-troubles'
import { long, testStored, uuid } from '../stored-values'
import { fillApplication, fillPremium, loanPages } from './applicant'

const applicantAt = (stage: Stage) => seeded(stage).phone
const done = '提交成功'

testForms({
  'an application': {
    as: 'test4',
    route: `${loanPages}/certification/accessCondition`,
    async fill(page) {
      await press(page, '我符合条件，立即申请')
      await fillApplication(page)
      await press(page, '我已阅读并同意', 'checkbox')
    },
    send: '提交',
    method: 'saveItemBaseInfo',
    done,
  },
  'a section': {
    as: applicantAt('sentBack'),
    route: `${loanPages}/application/house?status=编辑`,
    fill: page => fill(page, { 市场估计: '35.5' }),
    send: '提交',
    method: 'saveSubjectAsset',
    done,
  },
  'the premium': { as: applicantAt('pay'), route: `${loanPages}/myloan/pay`, fill: fillPremium, send: '确认并提交', method: 'doPay', done, isFinal: true },
  'a drawdown': {
    as: applicantAt('disbursed'),
    route: `${loanPages}/myloan/loanRecord`,
    async fill(page) {
      await press(page, '再次支用')
      await fill(page, { 使用金额: '20000' })
    },
    send: '确认',
    method: 'startDrawOn',
    done,
    isFinal: true,
  },
})

const loans = '/packages/tavlo-xyloan-app/pages'
const borrower = seeded('sentBack').phone
const collateral = {
  counterType: '抵押物',
  counterPledgeType: '留置',
  counterName: '王五',
  counterPledgeName: long,
  counterPaperValue: { value: '5699.999999999999' },
  counterMarketValue: { value: '-1' },
  counterPledgeRate: { value: '0.6666666666666666' },
  counterPledgeValue: { value: '1' },
  counterBuildDate: { seconds: 946_700_000_000, nanos: 0 },
  counterAddress: '旧县',
  counterAddressDetail: long,
  counterBaseInfo: long,
}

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
  'a section on land': {
    as: borrower,
    route: `${loans}/application/assets?status=编辑`,
    service: xyloanExtraService,
    read: ['findSubjectAssetFileList', { listList: [{ xysubjectasset: { assetId: uuid, ownLandArea: { value: '0.6666666666666666' }, ownLandYear: { value: '-2' }, landMoveArea: { value: '12345678901234567.5' }, landMoveYear: { value: '约5' }, agritainmentNum: -3, agritainmentName: long, annualIncome: { value: '5699.999999999999' } } }] }],
    save: ['提交', 'saveSubjectAsset'],
    sent: { listList: [{ xysubjectasset: { ownLandArea: { value: '0.6666666666666666' }, ownLandYear: { value: '-2' }, landMoveArea: { value: '12345678901234567.5' }, landMoveYear: { value: '约5' }, agritainmentNum: -3, agritainmentName: long, annualIncome: { value: '5699.999999999999' } } }] },
  },
  'a collateral': {
    as: borrower,
    route: `${loans}/application/counterGuarantee?status=编辑`,
    service: xyloanService,
    read: ['findXySubjectCounterGuaranteeList', { resultsList: [{ counterId: uuid, ...collateral }] }],
    save: ['提交', 'saveSubjectCounterGuaranteeList', xyloanExtraService],
    sent: { listList: [collateral] },
  },
})
