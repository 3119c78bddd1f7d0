// The seven review steps of a loan application: the tabs of each step, and the fields of its form.
import type { XyItemAudit } from '@proto/xyloan/review'
import type { Field, Row, Values } from '../../fields'
import { auditResult, loanFile, taskKey } from '@codes/xyloan'
import { amountRules, isField, toRecord, withinHighestLoan } from '../../fields'
import { commentField, endsAfter, resultField } from '../staff/decision'

type Name = keyof XyItemAudit.AsObject | 'commentSelect'

const question = (name: Name, label: string): Field<Name> => ({ name, label, kind: 'yesNo', required: true })

const admission = [
  question('infoFull', '资料提供是否完整'),
  question('subjectAdmissionMatch', '主体资格是否符合公司准入条件'),
  question('creditMatch', '信用状况是否符合公司征信要求'),
]
const otherCondition: Field<Name> = { name: 'otherCondition', label: '其他情况', kind: 'longText' }

/**
 * The findings and documents of the bank's first review and of the guarantee company's first review. Each company's
 * approver sees those of their own company as a report.
 */
export const reports = {
  bank: {
    title: '银行审查报告',
    step: taskKey.bankFirst,
    findings: [...admission, question('riskControl', '风险是否可控'), otherCondition],
    documents: [
      loanFile.creditReport,
      loanFile.investigationReport,
      loanFile.loanReview,
      loanFile.loanApproval,
      loanFile.recommendation,
    ],
  },
  guarantee: {
    title: 'Brenmark审查报告',
    step: taskKey.guaranteeFirst,
    findings: [...admission, question('counterGuaranteeFit', '反担保是否适当'), otherCondition],
    documents: [loanFile.counterGuaranteeContract],
  },
}
export type Report = typeof reports[keyof typeof reports]

const comment = commentField<Name>('auditComment')
const verdict = [
  { ...resultField<Name>('auditResult', { agree: '同意', reject: '复议', refuse: '否决' }), wide: true },
  comment,
]
const isRefused = (values: Values) => values.auditResult === auditResult.refuse

/** The rows of an approval: the loan terms if the reviewer agrees, or the reason if they refuse. */
function approval(terms: Field<Name>[]): Row<Name>[] {
  return [
    resultField('auditResult', { agree: '同意', refuse: '否决' }),
    ...[...terms, comment].map(field => ({ ...field, required: true, when: (values: Values) => !isRefused(values) })),
    {
      name: 'commentSelect',
      label: '审核意见',
      required: true,
      options: ['年龄不符合', '申请期限不符合', '职业不稳定', '征信有问题', '银行其它规定'],
      when: isRefused,
    },
  ]
}

export interface ReviewStep {
  rows: Row<Name>[]
  /** `appraisal`, `history` and `report` add tabs between "基础信息" and "审核操作". */
  appraisal?: boolean
  history?: boolean
  report?: Report
  /** Whether the reviewer can edit the counter-guarantees. */
  editsCounter?: boolean
}

const informed = { appraisal: true, history: true }

export const reviewSteps: Record<string, ReviewStep | undefined> = {
  [taskKey.infoAudit]: { rows: [resultField('auditResult', { agree: '同意', reject: '驳回' }), comment] },
  [taskKey.villageApproval]: { appraisal: true, rows: verdict },
  [taskKey.bankFirst]: {
    ...informed,
    editsCounter: true,
    rows: [...reports.bank.findings, ...reports.bank.documents, ...verdict],
  },
  [taskKey.bankRecheck]: {
    ...informed,
    rows: [
      { name: 'examineResult', label: '审查发现问题', kind: 'longText', required: true },
      { name: 'examineResultImpl', label: '审查发现问题落实情况', kind: 'longText', required: true },
      question('loanMatch', '担保项目是否合规'),
      question('riskMatch', '风险评价是否合理'),
      ...verdict,
    ],
  },
  [taskKey.bankApproval]: {
    ...informed,
    report: reports.bank,
    rows: approval([
      { name: 'bankApprovalAmount', label: '授信金额', kind: 'wan', rules: [...amountRules, withinHighestLoan] },
      { name: 'bankLoanRate', label: '贷款利率', kind: 'decimal', unit: '%' },
      { name: 'bankLifeTime', label: '授信期限', kind: 'count', unit: '个月' },
      { name: 'bankLifeStartDate', label: '授信开始日期', kind: 'date' },
      {
        name: 'bankLifeEndDate',
        label: '授信结束日期',
        kind: 'date',
        rules: ({ bankLifeStartDate }) => [endsAfter(bankLifeStartDate)],
      },
    ]),
  },
  [taskKey.guaranteeFirst]: {
    ...informed,
    editsCounter: true,
    rows: [...reports.guarantee.findings, ...reports.guarantee.documents, ...verdict],
  },
  [taskKey.guaranteeApproval]: {
    ...informed,
    editsCounter: true,
    report: reports.guarantee,
    rows: approval([
      { name: 'assureApprovalAmount', label: '担保金额', kind: 'wan', rules: [...amountRules, withinHighestLoan] },
      { name: 'assureRate', label: '担保费率', kind: 'decimal', unit: '%' },
      { name: 'assureLifeTime', label: '担保期限', kind: 'count', unit: '个月' },
    ]),
  },
}

/**
 * Converts the form to the fields of an `XyItemAudit`. Fields that the form does not show are sent empty, such as those
 * of other steps, or the loan terms after a refusal.
 */
export function findingsOf(rows: Row<Name>[], values: Values) {
  const shown = rows.filter(isField).filter(field => field.when?.(values) ?? true)
  const typed = Object.fromEntries(shown.map(({ name }) => [name, values[name]!]))
  const everyRow = Object.values(reviewSteps).flatMap(step => step!.rows)
  return { ...toRecord(everyRow, typed), auditComment: typed.commentSelect || typed.auditComment }
}
