import type { Stage } from '@platform/xyloan/seeds'
import { seeded } from '@platform/xyloan/seeds'
import { fill, press } from '../app'
import { testForms } from '../form-troubles'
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
  'the premium': { as: applicantAt('pay'), route: `${loanPages}/myloan/pay`, fill: fillPremium, send: '确认并提交', method: 'doPay', done },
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
  },
})
