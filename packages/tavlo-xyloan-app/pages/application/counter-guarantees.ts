/*
 * Describes the forms for three kinds of counter-guarantee: a natural person, a company and
 * collateral. All three fill the same record type, so one field can mean different things:
 * `counterName` is the guarantor, the company's legal representative or the mortgagor, and
 * `counterIdCard` is an identity number or a company's credit code. Rows that several kinds share
 * are defined once and placed in each list where they belong. Fragments without a label are spread
 * into a row that adds it, so a change to a shared row or fragment affects every kind that uses
 * it.
 */
import type { XySubjectCounterGuarantee } from '@proto/xyloan/counter-guarantee'
import type { Field } from '../../fields'
import { counterGuarantee } from '@codes/xyloan'
import { certificateNumber, digits, identityNumber, personName } from '@kit/forms'
import { malformed } from '../../fields'
import { maritalStatuses } from './options'

/**
 * Field names are limited to the keys of the message, so a misspelt name fails the type check
 * instead of being lost when the form is saved.
 */
type CounterField = Field<keyof XySubjectCounterGuarantee.AsObject>

/**
 * The fragment leaves the name and label to the row that spreads it. `as const` keeps the literal
 * type 'yesNo', which would otherwise widen to string.
 */
const answer = { kind: 'yesNo', required: '请选择' } as const
/**
 * The label is left out because the address means the home, the place of business or the location
 * of the collateral, depending on the kind.
 */
const region = { name: 'counterAddress', kind: 'region', required: '请选择地址' } as const
/**
 * Follows the region in all three lists and holds the rest of that address.
 */
const street: CounterField = { name: 'counterAddressDetail', label: '详细地址', required: true }
/**
 * Used for a person and a company. The rule is `digits`, not `mobile` as for the applicant's own
 * phone.
 */
const phone: CounterField = {
  name: 'counterPhone',
  label: '联系电话',
  required: true,
  rules: [digits(malformed)],
  keys: 'tel',
}
/**
 * For a company this row comes right after the legal representative's name.
 */
const relation: CounterField = { name: 'counterRelation', label: '与申请人的关系', options: ['直系亲属', '其他'], required: true }
/**
 * There are no options here: the field starts with this text, and since it is required, it cannot
 * be left empty.
 */
const duty: CounterField = { name: 'counterDuty', label: '责任方式', required: true, initial: '连带责任保证' }
/**
 * Asked about a person and a company, but not about collateral.
 */
const isCustomer: CounterField = { name: 'counterStockCustomer', label: '是否为公司存量担保客户', ...answer }
/**
 * Spread at the end of the lists for a person and a company. Collateral has no such questions.
 */
const standing: CounterField[] = [
  { name: 'counterCreditNormal', label: '征信是否正常', ...answer },
  { name: 'counterHaveLawsuit', label: '是否有涉诉情况', ...answer },
]

/** The three kinds of counter-guarantee, in the order in which they are shown and sent. */
export const counterKinds: { type: string, title: string, rows: CounterField[] }[] = [
  {
    type: counterGuarantee.person,
    title: '自然人',
    rows: [
      { name: 'counterName', label: '姓名', required: true, formatter: personName },
      { name: 'counterIdCard', label: '身份证号', required: '请输入', formatter: identityNumber, wide: true },
      { name: 'counterSex', label: '性别', kind: 'radio', options: ['男', '女'], required: true },
      { name: 'counterAge', label: '年龄', required: true, rules: [digits(malformed)], keys: 'numeric' },
      { name: 'counterMarriage', label: '婚姻状况', options: maritalStatuses, required: true },
      phone,
      { name: 'counterWorkplace', label: '工作单位', required: true },
      relation,
      duty,
      { ...region, label: '家庭住址' },
      street,
      isCustomer,
      { name: 'counterIncomeYear', label: '年收入', kind: 'wan', required: true },
      ...standing,
    ],
  },
  {
    type: counterGuarantee.company,
    title: '法人',
    rows: [
      { name: 'counterEntName', label: '企业名称', required: true },
      { name: 'counterIdCard', label: '统一社会信用代码', required: '请输入', formatter: certificateNumber },
      { ...region, label: '经营地址' },
      street,
      { name: 'counterManageYear', label: '经营年限', kind: 'count', unit: '年', placeholder: '最少1年经营年限', required: true },
      { name: 'counterRegisteredCapital', label: '注册资本', kind: 'wan', required: true },
      { name: 'counterIncomeManage', label: '营业收入', kind: 'wan', required: true },
      { name: 'counterMainProduct', label: '主要产品', required: true },
      isCustomer,
      { name: 'counterName', label: '法人代表姓名', required: '请输入姓名', formatter: personName },
      relation,
      phone,
      duty,
      ...standing,
    ],
  },
  {
    type: counterGuarantee.collateral,
    title: '抵押物信息（包括实物、质押反担保）',
    rows: [
      { name: 'counterPledgeType', label: '类别', options: ['抵押', '质押'], required: true },
      { name: 'counterName', label: '抵押人', placeholder: '请输入抵押人姓名', required: '请输入姓名', formatter: personName },
      { name: 'counterPledgeName', label: '名称', placeholder: '请输入抵押物名称', required: true },
      { name: 'counterPaperValue', label: '账目价值', kind: 'wan', required: true },
      { name: 'counterMarketValue', label: '市场价值', kind: 'wan', required: true },
      { name: 'counterPledgeRate', label: '抵押率', kind: 'decimal', required: true },
      { name: 'counterPledgeValue', label: '抵押价值', kind: 'wan', required: true },
      { name: 'counterBuildDate', label: '构建时间', kind: 'date', placeholder: '请输入构建时间', required: true },
      { ...region, label: '抵(质)押物所在地' },
      street,
      { name: 'counterHaveRegister', label: '是否办理抵押登记', ...answer },
      { name: 'counterBaseInfo', label: '基础信息', required: true },
    ],
  },
]
