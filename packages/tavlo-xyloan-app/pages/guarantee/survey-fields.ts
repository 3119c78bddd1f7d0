/*
 * Defines the two halves of a post-guarantee survey form: the findings of the surveyor and the
 * verdict of the reviewer. `useSurvey` keeps them as separate entries but merges both into one
 * record when it sends them, the review last, so a name used in both lists would let the review
 * overwrite a finding.
 */
import type { XyItemAfterSurvey } from '@proto/xyloan/post-guarantee-survey'
import type { Field } from '../../fields'
import { riskLevels } from '@codes/xyloan'
import { resultField } from '../staff/decision'

type Fields = Field<keyof XyItemAfterSurvey.AsObject>[]

export const surveyFields: Fields = [
  { name: 'suggestRiskLevel', label: '建议分类', options: riskLevels, required: true },
  { name: 'surveyDate', label: '调查日期', kind: 'date', required: true },
  { name: 'itemFundCondition', label: '项目运作和资金使用情况', kind: 'longText', required: '请输入项目运作和资金使用情况' },
  { name: 'entFinanceCondition', label: '企业财务状况', kind: 'longText', required: true },
  { name: 'entchange', label: '企业变化情况', kind: 'longText' },
  { name: 'counterPledgeCondition', label: '反担保物状况', kind: 'longText', required: true },
  { name: 'itemMonitorResult', label: '项目监察结论', kind: 'longText', required: true },
  { name: 'itemMonitorUsername', label: '项目监察人', required: '请输入项目监察人姓名' },
  { name: 'surveyUsername', label: '初审人员', required: '请输入初审人员姓名' },
  { name: 'reviewDate', label: '审查日期', kind: 'date', required: true },
]

/**
 * `surveyreviewdate` has the same label as `reviewDate` above but is a separate field of the
 * record.
 */
export const reviewFields: Fields = [
  { name: 'reviewUsername', label: '审查人' },
  { name: 'confirmRiskLevel', label: '风险等级', options: riskLevels, required: '请确定风险等级' },
  { name: 'surveyreviewdate', label: '审查日期', kind: 'date', required: true },
  resultField('reviewresult', { agree: '同意', reject: '驳回' }),
  { name: 'reviewComment', label: '审查人意见', kind: 'longText', required: true },
]
