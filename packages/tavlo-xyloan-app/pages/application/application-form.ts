// The form of a loan application: the requested loan, the applicant (a person or a group) and the documents.
import type { Choices, Option } from '@kit/forms'
import type { XyItemBaseInfoDto } from '@proto/xyloan/application'
import type { XyItemDto } from '@proto/xyloan/loan-item'
import type { Entry, Field, Values } from '../../fields'
import type { FileKind, LoanFile } from '../../files'
import { applicant, loanFile, repaymentMethod } from '@codes/xyloan'
import { amount, check, chinese, idCard, identityNumber, mobile, personName, required } from '@kit/forms'
import { XyItemBaseInfo } from '@proto/xyloan/application'
import { holdsEntry, malformed, toEntry, toRecord, withinHighestLoan } from '../../fields'
import { holdsFiles, toXyFiles } from '../../files'
import { creditRecords, maritalStatuses } from './options'

/**
 * This code ties three places together: it shows the free-text field, receives stored purposes
 * that match no option, and makes `toPurpose` save the typed text instead of a label.
 */
const otherUse = '04'
const purposes = [
  { value: '01', label: '扩大规模、产业发展等' },
  { value: '02', label: '资金周转' },
  { value: '03', label: '新品类项目投资' },
  { value: otherUse, label: '其它' },
]
/**
 * The values are strings and the numbers count months, so 6 becomes `{ value: '6', label: '6个月'
 * }`.
 */
const terms = [6, 12, 18, 24, 30, 36].map(months => ({ value: String(months), label: `${months}个月` }))

/**
 * A subject that is still blank or unknown counts as a group, because the callers have only these
 * two branches.
 */
export const isPerson = (request: Values) => request.applySubject === applicant.person
const isMarried = (person: Values) => person.peopleMaritalStatus === '已婚'

/**
 * The rows are built on demand because the list of banks comes from the caller. The conversions
 * and comparisons below call this without banks, so there `loanBank` has an empty list of options.
 */
export function requestRows(banks: Choices<Option<string>> = []): Field[] {
  return [
    { name: 'applySubject', label: '申请主体', options: Object.values(applicant), required: true },
    { name: 'applyAmount', label: '申请金额', kind: 'wan', required: true, rules: [amount(malformed), withinHighestLoan] },
    { name: 'loanUseId', label: '贷款用途', options: purposes, required: true },
    {
      name: 'otherLoanUse',
      label: '其它用途',
      placeholder: '请输入贷款用途',
      required: '请输入贷款用途',
      // The text is asked for only while "其它" is chosen. `toPurpose` likewise ignores it for the
      // other codes.
      when: ({ loanUseId }) => loanUseId === otherUse,
    },
    { name: 'lifeTime', label: '使用时间', kind: 'optionalCount', options: terms, unit: '个月', required: true },
    {
      name: 'paymentMethod',
      label: '还款方式',
      options: Object.values(repaymentMethod),
      required: true,
      initial: repaymentMethod.interestFirst,
    },
    { name: 'paymentSource', label: '还款来源', required: true },
    { name: 'loanBank', label: '申请贷款银行', options: banks, required: true },
    { name: 'haveLoan', label: '是否需要担保公司担保', kind: 'radio', options: ['是', '否'], required: true, when: isPerson },
  ]
}

/**
 * This has no label, because a person and a group name it differently. Both lists spread it first,
 * so properties written after it win: the group's own `rules` replace the ones given here.
 */
const name = { name: 'subjectName', required: '请输入名字', rules: [chinese(malformed)] }
/**
 * Shared by the applicant's number and that of the group's head. The rows add the name and label,
 * since the two are stored in different fields.
 */
const identity = {
  required: '请输入身份证号',
  placeholder: '请输入身份证号',
  rules: [idCard(malformed, { old: true })],
  formatter: identityNumber,
  wide: true,
}
const phone: Field = { name: 'subjectPhone', label: '联系电话', required: true, rules: [mobile(malformed)], keys: 'tel' }
const business: Field[] = [
  { name: 'actualBusinessAddress', label: '实际经营地址', kind: 'region', required: true },
  { name: 'actualBusinessAddressMinute', label: '详细地址', required: true },
  { name: 'creditRecord', label: '个人征信记录', options: creditRecords, required: true },
]

const personRows: Field[] = [
  { ...name, label: '姓名', formatter: personName },
  phone,
  { name: 'peopleIdNo', label: '身份证号', ...identity },
  { name: 'peopleMaritalStatus', label: '婚姻状况', options: maritalStatuses, required: true },
  {
    name: 'peopleSpouseIdNo',
    label: '配偶身份证号',
    formatter: identityNumber,
    wide: true,
    partner: 'peopleMaritalStatus',
    // The rule depends on the other answers: the spouse's number is mandatory for "已婚" and may
    // stay blank for "未婚", "离异" and "丧偶".
    rules: person => isMarried(person) ? [required('请输入配偶身份证号')] : [],
  },
  ...business,
  { name: 'peopleHaveBusinessLicense', label: '是否有营业执照', kind: 'yesNo', required: '请选择营业执照' },
]

/**
 * The unit's name may consist of Chinese characters, middle dots and parentheses, so "东风合作社（一组）"
 * passes while a name with a Latin letter, digit or space is refused.
 */
const groupRows: Field[] = [
  { ...name, label: '单位名称', rules: [check(text => /^[\p{Script=Han}·•（）()]+$/u.test(text), malformed)] },
  { name: 'villageName', label: '负责人姓名', required: '请输入姓名', rules: [chinese(malformed)], formatter: personName },
  phone,
  { name: 'villageIdNo', label: '负责人身份证号', ...identity },
  ...business,
]

/**
 * Both applicant entries exist side by side, so switching the kind of applicant in the form does
 * not discard what was typed. `applicantOf` picks the one that counts.
 */
export interface Application {
  request: Entry
  person: Entry
  group: Entry
  /** All documents, also those that the form does not show: saving would delete them if they were not sent back. */
  files: LoanFile[]
  /** The application as it was loaded. */
  stored?: XyItemDto.AsObject
}

/**
 * The purpose is stored twice, as a code and as text, and the two need not agree with the options
 * of this form.
 */
interface Purpose { loanUseId: string, loanUse: string }

/** A stored purpose that is not among the options is shown as "其它", with the stored text. */
function fromPurpose({ loanUseId, loanUse }: Purpose) {
  // The code is tried first and the text second, so a record with an empty code and the text
  // "资金周转" is still shown as '02'.
  const choice = purposes.find(({ value }) => value === loanUseId) ?? purposes.find(({ label }) => label === loanUse)
  // Without a match, stored text leads to '04', while empty text gives an empty code, which leaves
  // the field unanswered instead of preselecting "其它".
  const code = choice?.value ?? (loanUse && otherUse)
  return { loanUseId: code, otherLoanUse: code === otherUse ? loanUse : '' }
}

/**
 * Turns the two form fields back into the stored pair. If the user has not changed them, the
 * stored pair is returned as it was. For example, an empty code with the text "养鸡" is shown as
 * '04' and "养鸡", and goes back with its empty code, so saving does not rewrite a purpose that
 * nobody touched.
 */
function toPurpose({ loanUseId, otherLoanUse }: Values, stored?: Purpose) {
  const shown = stored && fromPurpose(stored)
  if (shown?.loanUseId === loanUseId && shown?.otherLoanUse === otherLoanUse)
    return { loanUseId: stored!.loanUseId, loanUse: stored!.loanUse }
  // A listed purpose is saved with its label, so '02' is sent with "资金周转". Code '04' is sent with
  // the typed text.
  return {
    loanUseId,
    loanUse: loanUseId === otherUse ? otherLoanUse : purposes.find(({ value }) => value === loanUseId)?.label,
  }
}

/**
 * Without an argument this gives the entries for a blank form. The loaded subject fills only the
 * entry of its own kind, and the other one starts without stored data.
 */
export function toApplication({ xyItem, xySubject, files }: Partial<XyItemBaseInfoDto.AsObject> = {}): Application {
  const isOfPerson = xyItem?.applySubject === applicant.person
  return {
    request: toEntry(requestRows(), xyItem && { ...xyItem, ...fromPurpose(xyItem) }),
    person: toEntry(personRows, isOfPerson ? xySubject : undefined),
    group: toEntry(groupRows, isOfPerson ? undefined : xySubject),
    files: files?.listList ?? [],
    stored: xyItem,
  }
}

/** The fields and the entry for the chosen kind of applicant. What was typed for the other kind is ignored. */
export function applicantOf({ request, person, group }: Application) {
  return isPerson(request.values) ? { rows: personRows, entry: person } : { rows: groupRows, entry: group }
}

/**
 * Builds the message to save, with only the chosen applicant in it. The empty default ids are for
 * a caller that has none yet.
 */
export function toBaseInfo(application: Application, { itemId, subjectId } = { itemId: '', subjectId: '' }) {
  const { request, stored } = application
  const { values } = request
  const { rows, entry } = applicantOf(application)
  // The order inside the objects matters: the ids, the user and the purpose come after `toRecord`
  // and replace what it returned. `haveLoan` is emptied for a group, which is not asked that
  // question, so an earlier answer given as a person is not sent.
  return XyItemBaseInfo.from({
    xyItem: {
      ...toRecord(requestRows(), values, request.stored),
      itemId,
      userId: stored?.userId ?? '',
      ...toPurpose(values, stored),
      haveLoan: isPerson(values) ? values.haveLoan : '',
    },
    xySubject: { ...toRecord(rows, entry.values, entry.stored), itemId, subjectId },
    files: toXyFiles(application.files),
  })
}

/** Whether the stored application equals the one that was sent. */
export function holdsApplication(sent: Application, stored: XyItemBaseInfoDto.AsObject) {
  const { rows, entry } = applicantOf(sent)
  // The stored request goes through `toApplication` first, because the form splits the purpose
  // into a code and `otherLoanUse`. Compared directly, the raw record would lack that second
  // field. The subject needs no such step.
  return holdsEntry(requestRows(), sent.request, toApplication(stored).request.stored)
    && holdsEntry(rows, entry, stored.xySubject)
    && holdsFiles(stored.files?.listList, sent.files)
}

/**
 * The kinds of documents that the form asks this applicant for. Other documents for the application (category
 * "IFTC_00_…") are included if they have pictures: the pictures are sent too, so the user should see them.
 */
export function papersOf({ request, person, files }: Application): FileKind[] {
  const { accountBook, peopleSpouseIdImg, marryImg, unmarriedImg, businessLicense, villageCertify } = loanFile
  const { otherIDPhoto, financialReport, auditReport, basicAccount, bankFlow, bylaws, shareholderResolution } = loanFile
  // For a person the list follows the answers: "已婚" asks for the spouse's papers, other statuses
  // for `unmarriedImg`. Any answer but "是" about the licence, also none yet, asks for
  // `villageCertify`. A group gets a fixed list.
  const asked: FileKind[] = isPerson(request.values)
    ? [
        accountBook,
        ...isMarried(person.values) ? [peopleSpouseIdImg, marryImg] : [unmarriedImg],
        person.values.peopleHaveBusinessLicense === '是' ? businessLicense : villageCertify,
        otherIDPhoto,
      ]
    : [
        accountBook,
        peopleSpouseIdImg,
        marryImg,
        businessLicense,
        villageCertify,
        otherIDPhoto,
        financialReport,
        auditReport,
        basicAccount,
        bankFlow,
        bylaws,
        shareholderResolution,
      ]
  const isGiven = ({ category }: FileKind) =>
    category.startsWith('IFTC_00_') && files.some(file => file.fileCategory === category)
  // Filtering `loanFile` keeps its order, whatever the order in `asked`, and lists a kind once
  // even if it is both asked for and given.
  return Object.values(loanFile).filter(kind => asked.includes(kind) || isGiven(kind))
}
