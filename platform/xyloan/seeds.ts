// Seed data of the loans: one application for each stage of the workflow. Each application is brought to its stage by calls
// of the services, as by real users, with the platform's clock set back to the time of each call.
import type { Item } from './records'
import { applicant, loanFile } from '@codes/xyloan'
import { XyFiles } from '@proto/xyloan/application'
import { xyloanActivitiService, xyloanExtraService, xyloanService } from '@proto/xyloan/service'
import Big from 'big.js'
import { banks, cast } from '../cast'
import { at, dateText, DAY } from '../clock'
import { areaName } from '../county'
import { stableId } from '../ids'
import { options } from '../options'
import { people } from '../people'
import { printAtStart } from '../settings'
import { accountOf, userOf } from '../users'
import { addFiles } from './files'
import { decimal } from './money'
import { agreeUntil, applicantOf, call, dayIn, decide, papers, repay } from './play'
import { items, loansOf, seedLoansWith, subjects } from './records'
import { fillSections } from './section-seeds'
import { key } from './workflow'

/** Simulates an event in the life of an application, such as its submission, a reviewer's decision, a repayment or the passing of some days. */
type Event = (item: Item) => void

/** The platform's time while the seed data of the loans is created. */
let moment = 0
/**
 * Makes an event that ignores its application and moves the clock on, in seconds, only when the
 * event runs. The place of `pass` in a list thus decides which calls get the later time.
 */
const pass = (days: number) => () => void (moment += days * DAY)

const handIn: Event = item => call(applicantOf(item), xyloanActivitiService, 'examineStart', item.itemId!)
/**
 * Gives `agreeUntil` a callback that moves the clock by 0.02 days, which is 1728 seconds, so that
 * the decisions on one application need not share the same time.
 */
const until = (step?: string): Event => item => agreeUntil(item, step, pass(0.02))
const result = (code: string): Event => item => decide(item, code)
/**
 * Looks the loan up when the event runs, because no loan exists yet when the stories are built.
 * Repays the first drawdown only.
 */
const repays = (count?: number): Event => item => repay(item, loansOf(item)[0]!, count)
const drawsAgain: Event = item => call(applicantOf(item), xyloanActivitiService, 'startDrawOn', { itemId: item.itemId, drawOnAmount: '30000' })
const asksRelease: Event = item => call(applicantOf(item), xyloanActivitiService, 'userStartRemove', { loanId: loansOf(item)[0]!.loanId, files: papers(loanFile.settlement) })
/**
 * Acts for the bank at index 1, whereas the story with this event applies to the bank at index 0.
 * The mark thus comes from a bank that is not the lender.
 */
const isStarred: Event = item => call(accountOf(`${banks[1]!.name}初审`), xyloanService, 'addXyItemBank', { itemId: item.itemId })

/**
 * Contains no `afterId`, so each call creates a new survey instead of changing a draft. Without a
 * known risk level and a survey date, `sendAfterSurvey` would refuse the report.
 */
function surveyOf(item: Item) {
  const { realName } = accountOf('guaranteeFirst')
  const survey = {
    loanId: loansOf(item)[0]!.loanId,
    suggestRiskLevel: '正常',
    surveyDate: dayIn(),
    reviewDate: dayIn(),
    itemFundCondition: '贷款已用于购买种苗和农资，与申请用途一致',
    entFinanceCondition: '收支平稳，按期付息',
    counterPledgeCondition: '反担保物完好',
    itemMonitorResult: '经营正常，未见风险',
    itemMonitorUsername: realName,
    surveyUsername: realName,
  }
  return { survey, files: papers(loanFile.surveyFunds, loanFile.surveySite) }
}
const surveyDrafted: Event = item => call(accountOf('guaranteeFirst'), xyloanExtraService, 'saveAfterSurvey', surveyOf(item))
/**
 * Expects the survey and its files one level deeper than `saveAfterSurvey`, and also opens a
 * review task. In `drawnTwice` the next `until()` completes the first review, while the last one
 * stays open.
 */
const surveyReported: Event = item => call(accountOf('guaranteeFirst'), xyloanActivitiService, 'sendAfterSurvey', { surveyfiles: surveyOf(item) })

/**
 * Submits the application and agrees to the tasks before `step`, which is left open.
 */
const waitsFor = (step: string) => [handIn, until(step)]
const lent = [handIn, until()]
/**
 * `began` must exceed the days that pass in the events, or calls would be dated in the future. The
 * story `repaid` begins 370 days ago and uses 360 here, which leaves about 10 days.
 */
const repaid = [...lent, pass(360), repays()]

interface Story {
  /** How many days ago the application was made. */
  began: number
  /** The requested amount in 10,000 yuan. */
  wan: number
  /**
   * Run in this order, each at the time that the earlier ones have reached. An empty list leaves
   * an application that has not been submitted.
   */
  events: Event[]
  /** The type and name of the business, if the borrower is not a person. */
  business?: [kind: string, name: string]
  method?: string
  /**
   * The index in `banks`, 0 if not given.
   */
  bank?: number
}

/** The applications by stage, each with the events that lead there. */
const stories = {
  released: { began: 420, wan: 6, events: [...repaid, asksRelease, until()] },
  guaranteeRemove: { began: 390, wan: 8, events: [...repaid, asksRelease, until(key.guaranteeRemove)] },
  bankUpload: { began: 380, wan: 10, events: [...repaid, asksRelease] },
  repaid: { began: 370, wan: 5, events: repaid, method: '一次性还款付息' },
  drawnTwice: { began: 200, wan: 60, events: [...lent, pass(70), surveyReported, until(), drawsAgain, until(), pass(110), repays(5), surveyReported], business: [applicant.cooperative, '柳湾村股份经济合作社'] },
  disbursed: { began: 100, wan: 20, events: [...lent, pass(70), repays(2), surveyDrafted], method: '等额本息' },
  disbursedByOtherBank: { began: 60, wan: 12, events: lent, method: '一次性还款付息', bank: 1 },
  refused: { began: 40, wan: 30, events: [...waitsFor(key.bankApproval), result('refuse')] },
  loan: { began: 22, wan: 16, events: waitsFor(key.loan) },
  confirm: { began: 20, wan: 10, events: waitsFor(key.confirm) },
  premiumSentBack: { began: 19, wan: 8, events: [...waitsFor(key.check), result('reject')] },
  check: { began: 18, wan: 34.4, events: waitsFor(key.check) },
  pay: { began: 16, wan: 34.4, events: waitsFor(key.pay) },
  guaranteeApproval: { began: 14, wan: 120, events: waitsFor(key.guaranteeApproval), business: [applicant.enterprise, '青禾果蔬加工有限公司'] },
  guaranteeFirst: { began: 13, wan: 15, events: waitsFor(key.guaranteeFirst) },
  bankApproval: { began: 12, wan: 12, events: [...waitsFor(key.bankApproval), isStarred] },
  bankRecheck: { began: 11, wan: 9, events: waitsFor(key.bankRecheck) },
  bankFirst: { began: 10, wan: 18, events: waitsFor(key.bankFirst) },
  bankFirstAtOtherBank: { began: 9, wan: 7, events: waitsFor(key.bankFirst), bank: 1 },
  sentBack: { began: 8, wan: 25, events: [...waitsFor(key.bankFirst), result('reject')] },
  villageApproval: { began: 6, wan: 6, events: waitsFor(key.villageApproval) },
  judge: { began: 5, wan: 4, events: waitsFor(key.judge), bank: 1 },
  discuss: { began: 4, wan: 45, events: waitsFor(key.discuss), business: [applicant.enterprise, '柳湾生态养殖有限公司'] },
  infoAudit: { began: 3, wan: 10, events: [handIn] },
  infoAuditAtOtherBank: { began: 2, wan: 3, events: [handIn], bank: 1 },
  draft: { began: 1, wan: 5, events: [] },
  // Odd amounts: with cents, above 1亿, and 0
  disbursedCents: { began: 90, wan: 1.234567, events: [...lent, repays(1)], method: '等额本息' },
  disbursedMillions: { began: 50, wan: 12345.67895, events: [...lent, repays(1)], business: [applicant.enterprise, 'Wenlo县粮油收储有限责任公司'] },
  withoutAmount: { began: 7, wan: 0, events: waitsFor(key.bankFirst) },
} satisfies Record<string, Story>

export type Stage = keyof typeof stories
/**
 * The keys come in the order of declaration. A story inserted in the middle therefore gives other
 * borrowers to the stages after it.
 */
const stages = Object.keys(stories) as Stage[]

/** The applicants. The sign-in accounts in cast.ts are left out, so that developers can still apply for a loan with them. */
const borrowers = people.filter(person => person.userId && person.age >= 22 && person.age < 61 && !cast.some(part => part.person === person))
/**
 * Matches stages and borrowers by position, so there must be at least as many borrowers as stages.
 */
const borrowerAt = (stage: Stage) => borrowers[stages.indexOf(stage)]!

/**
 * Writes the application and its applicant directly into the tables. `at()` takes the date from
 * the platform's clock, so `moment` must be set before. The ids are made from the stage name,
 * which lets `seeded` find the application.
 */
function apply(stage: Stage, { wan, business, method = '按月付息,到期一次性还本', bank = 0 }: Story) {
  const person = borrowerAt(stage)
  const [applySubject, subjectName] = business ?? [applicant.person, person.realName]
  // Takes somebody of the same household and the other gender who is less than 6 years older or
  // younger. If nobody matches, both the marital status and the uploaded paper are those of an
  // unmarried person, so they agree with each other.
  const spouse = person.isMarriage === '1' ? people.find(other => other !== person && other.familyNo === person.familyNo && other.gender !== person.gender && Math.abs(other.age - person.age) < 6) : undefined
  // `Big` multiplies in decimal, so 1.234567 becomes exactly 12345.67 and 12345.67895 becomes
  // 123456789.5, without binary rounding errors.
  const item = items.add({
    itemId: { value: stableId('loan item', stage) },
    userId: { value: person.userId },
    subjectName,
    applySubject,
    applyAmount: decimal(new Big(wan).times(10_000)),
    lifeTime: 12,
    loanUseId: '01',
    loanUse: '扩大规模、产业发展等',
    paymentMethod: method,
    paymentSource: '种养收入',
    haveLoan: '是',
    loanBank: banks[bank]!.id,
    applyDate: at(),
  })
  subjects.add({
    subjectId: { value: stableId('loan subject', stage) },
    itemId: item.itemId,
    subjectName,
    ...business
      ? { villageName: person.realName, villageIdNo: person.paperNumber, peopleHaveBusinessLicense: true }
      : { peopleIdNo: person.paperNumber, peopleMaritalStatus: spouse ? '已婚' : '未婚', peopleSpouseIdNo: spouse?.paperNumber ?? '' },
    actualBusinessAddress: 'Harlu省-Mirran市-Wenlo县',
    actualBusinessAddressMinute: `${areaName(person.area.slice(0, 9))}${areaName(person.area)}${Number(person.houseNo)}号`,
    creditRecord: '个人征信报告正常，且无个人贷款记录',
    subjectPhone: person.mobilePhone,
  })
  const kinds = business ? [loanFile.businessLicense, loanFile.financialReport] : [loanFile.accountBook, spouse ? loanFile.marryImg : loanFile.unmarriedImg]
  addFiles({ item, id: item.itemId, user: userOf(applicantOf(item)) }, XyFiles.from(papers(...kinds)).toObject())
  return item
}

seedLoansWith(() => {
  const { clock } = options
  // Read before the clock is replaced, so that the date is today's and does not come from
  // `moment`, which is 0 or left over from an earlier run.
  const morning = at(`${dateText().slice(0, 10)} 09:05`).seconds
  // Reads `moment` at each call, so an event that moves it takes effect at once. Fractions of a
  // day need not add up to whole seconds, hence the rounding.
  options.clock = () => Math.round(moment)
  try {
    for (const stage of stages) {
      const story: Story = stories[stage]
      moment = morning - story.began * DAY
      const item = apply(stage, story)
      // A draft has no events and keeps its sections empty.
      if (story.events.length)
        fillSections(item)
      story.events.forEach(event => event(item))
    }
  }
  finally {
    // Also restored if an event fails, because the platform would otherwise go on with a clock
    // that stands still in the past.
    options.clock = clock
  }
})

/** Returns the application at this stage, and the phone number with which the applicant signs in. */
export const seeded = (stage: Stage) => ({ item: items.get(stableId('loan item', stage)), phone: borrowerAt(stage).mobilePhone })

printAtStart(() => `Borrowers (sign in with a code): ${(['sentBack', 'pay', 'disbursed', 'repaid'] as const).map(stage => `${stage} ${borrowerAt(stage).mobilePhone}`).join(', ')}`)
