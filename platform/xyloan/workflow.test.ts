/*
 * Tests the workflow of loans through the service clients, signed in as applicants and staff, on
 * one platform that is reset before each test. A test takes an application at a seeded stage,
 * brings it further with the clients or the helpers of play.ts, and compares stored records,
 * replies or the error codes of refused calls. `seeded` and `loansOf` give the stored records
 * themselves, so later changes show in the objects that a test already holds. Many expected
 * amounts follow from the stories in seeds.ts and change with them.
 */
import type { Item } from './records'
import type { Stage } from './seeds'
import { loanFile } from '@codes/xyloan'
import { StringValue, UUIDValue } from '@proto/types'
import { Empty } from '@proto/xyloan/application'
import { XyItemBank } from '@proto/xyloan/bank-interest'
import { XyloanActivitiPromiseClient, XyloanExtraPromiseClient, XyloanPromiseClient } from '@proto/xyloan/client'
import { XyItemLoan, XyItemLoanReq } from '@proto/xyloan/drawdown'
import { XyItemRefundInfo, XyItemRefundProve } from '@proto/xyloan/drawdown-progress'
import { XyItemFileReq } from '@proto/xyloan/item-file'
import { AfterSurveyReq, XyItemAfterSurveyFiles } from '@proto/xyloan/post-guarantee-survey'
import { XyItemAuditReq } from '@proto/xyloan/review'
import { xyloanActivitiService } from '@proto/xyloan/service'
import { WishItemReq, XyItemInfoReq } from '@proto/xyloan/staff-query'
import { AfterSurveyTask, BankStartRemoveDto, DeployReq, RemoveAuditDto, UserStartRemoveDto } from '@proto/xyloan/workflow'
import { afterAll, beforeEach, describe, expect, it } from 'vitest'
import { startPlatform } from '../testing'
import { accountOf } from '../users'
import { runningItemOf } from './access'
import { filesOf } from './files'
import { sum } from './money'
import { agreeUntil, answerTo, applicantOf, dayIn, decide, holderOf, papers, repay } from './play'
import { instalments, loansOf, openTasksOf, plans, surveys } from './records'
import { seeded } from './seeds'
import { key } from './workflow'

const { platform, as, close } = await startPlatform()
beforeEach(platform.reset)
afterAll(close)

const flow = (who: string) => as(who, XyloanActivitiPromiseClient)
const extra = (who: string) => as(who, XyloanExtraPromiseClient)
const plain = (who: string) => as(who, XyloanPromiseClient)

const idOf = (item: Item) => StringValue.of(item.itemId!.value)
const waiting = (item: Item) => openTasksOf(item).map(task => task.key)
const todo = async (who: string) => (await flow(who).getTodoList(new Empty())).toObject().tasklistList
/**
 * The codes are those of gRPC: 3 for invalid input, 7 for a missing right, 9 for a state that does
 * not allow the call. The result must be awaited, or the test does not notice a call that
 * succeeds.
 */
const fails = (call: Promise<unknown>, code: number) => expect(call).rejects.toMatchObject({ code })

/**
 * Prepares the request to complete the first open task of a loan application. The returned function sends the request, by default as a user
 * who may complete the task.
 */
function answer(item: Item, result?: string, change: (request: any) => unknown = () => {}) {
  // Chosen once, before anything is sent, so the returned function can send the same request again
  // after the task has been completed.
  const task = openTasksOf(item)[0]!
  const [method, request] = answerTo(item, task, result)
  change(request)
  return (who = holderOf(task).mobilePhone) => flow(who)[method](xyloanActivitiService.methods[method].request.from(request as never) as never)
}

describe('a task in the workflow of a loan', () => {
  it('can be completed only once, and only by a user responsible for it', async () => {
    const { item, phone } = seeded('infoAudit')
    const way: string[] = []
    // Runs twice: up to the payout, and again after the request for a release. For each task,
    // other users are refused first. Then the holder completes it, and the same request is refused
    // as there is nothing left to complete.
    async function walk() {
      while (openTasksOf(item).length) {
        const task = openTasksOf(item)[0]!
        const holder = holderOf(task)
        const send = answer(item)
        const strangers = [phone, 'test4', 'test5', 'admin', 'judge', 'guaranteeFirst', 'Harlu商银行初审', 'Harlu商银行复审', 'Harlu商银行审批', 'Harlu商银行放款']
        // The holder can be in the list, as the applicant is when the premium is due, and has to
        // be left out.
        for (const stranger of strangers.filter(name => accountOf(name) !== holder))
          await fails(send(stranger), 7)
        expect((await todo(holder.mobilePhone)).map(({ id }) => id)).toContain(task.taskId)
        await send()
        await fails(send(), 9)
        // The state is read after the task has been completed, so each entry shows where the step
        // has led: the last approval to 19, the payout to 39.
        way.push(`${task.key.slice(9)} ${holder.roles[0]} ${item.itemState}`)
      }
    }
    await walk()
    // A release that the applicant requests needs a repaid loan. The repayment takes the state
    // from 39 to 49, which is why both steps of the second walk show 49.
    repay(item, loansOf(item)[0]!)
    await flow(phone).userStartRemove(UserStartRemoveDto.from({ loanId: loansOf(item)[0]!.loanId }))
    await walk()

    expect(way).toEqual([
      'InfoAudit accountant 11',
      'discuss accountant 11',
      ...Array.from({ length: 3 }).fill('judge judge 11'),
      'villageApproval villageApproval 11',
      'bankFirst bankFirst 11',
      'bankRecheck bankRecheck 11',
      'bankApproval bankApproval 11',
      'guaranteeFirst guaranteeFirst 11',
      'guaranteeApproval guaranteeApproval 19',
      'pay villager 21',
      'check guaranteeCheck 29',
      'confirm guaranteeCheck 31',
      'loan bankLoan 39',
      'bankUpload bankLoan 49',
      'guaranteeRemove guaranteeCheck 49',
    ])
    expect(runningItemOf(applicantOf(item))).toBeUndefined()
    const done = (await flow(phone).getDoneList(new Empty())).toObject().procinstlistList
    expect(done.map(run => run.processdefname)).toEqual(['解保', '支用放款', '缴纳保费', '贷款审批'])
  }, 60_000)

  // Each change spoils one value of a request that would otherwise be accepted. The limits follow
  // from the seeds: at `pay` the credit line is 34.4 times 10,000, so 344,000 yuan, and one cent
  // more is refused. At `confirm` and `loan` the limits are 50,000 and 80,000, half of the amounts
  // applied for.
  it.each<[string, Stage, (request: any) => unknown]>([
    ['a result that the step does not have', 'bankApproval', ({ audit }) => audit.auditResult = 'reject'],
    ['an amount that is no number', 'bankApproval', ({ audit }) => audit.bankApprovalAmount = 'NaN'],
    ['a credit period that ends before it starts', 'bankApproval', ({ audit }) => audit.bankLifeEndDate = dayIn(-1)],
    ['a guarantee without a term', 'guaranteeApproval', ({ audit }) => audit.assureLifeTime = 0],
    ['an appraiser without that role', 'discuss', request => request.commentUserIdList = [accountOf('test4').userId]],
    ['a drawdown above the credit line', 'pay', ({ pay }) => pay.drawOnAmount = '344000.01'],
    ['a premium check without an amount', 'check', ({ pay }) => pay.checkAmount = ''],
    ['a confirmed amount above the requested one', 'confirm', request => request.loanConfirmAmount = '50000.01'],
    ['a payout above the confirmed amount', 'loan', ({ loan }) => loan.loanAmount = '80000.01'],
    ['a payout with a rounding error', 'loan', ({ loan }) => loan.loanAmount = '5699.999999999999'],
  ])('stays open, and the loan application unchanged, if the request has %s', async (_, stage, change) => {
    const { item } = seeded(stage)
    // Copied, because the tables change their records in place and these would otherwise be
    // compared with themselves. Loans and tasks are included to notice a request that is refused
    // halfway.
    const before = structuredClone([item, loansOf(item), openTasksOf(item)])
    await fails(answer(item, 'agree', change)(), 3)
    expect([item, loansOf(item), openTasksOf(item)]).toEqual(before)
  })

  it('changes only its own loan application, even if the request names another one', async () => {
    const [{ item }, other] = [seeded('bankFirst'), seeded('bankRecheck').item]
    // The request names the application and the step of the other one, but the task decides: its
    // own application goes to 99, and the other stays at 11.
    await answer(item, 'refuse', ({ audit }) => Object.assign(audit, { itemId: other.itemId, auditType: key.bankRecheck }))()
    expect([item.itemState, waiting(item), other.itemState]).toEqual(['99', [], '11'])
    await fails(flow(applicantOf(item).mobilePhone).examineStart(idOf(item)), 9)
  })
})

it('deletes the appraisal by villagers when a loan application is submitted again, but keeps the earlier reviews', async () => {
  const { item, phone } = seeded('sentBack')
  const counts = async () => (await extra('accountant').getCommentResult(idOf(item))).toObject()
  expect(await counts()).toMatchObject({ agree: 2, reject: 1, refuse: 0, operatingCapacityList: [2, 1, 0] })
  await fails(flow('test4').examineStart(idOf(item)), 7)
  await flow(phone).examineStart(idOf(item))
  await fails(flow(phone).examineStart(idOf(item)), 9)
  expect([item.itemState, waiting(item), (await counts()).agree]).toEqual(['00', [key.infoAudit], 0])

  // Repeats the reviews up to the bank's first one. The list then shows both rounds one after the
  // other, with the rejection at the end of the first.
  agreeUntil(item, key.bankRecheck)
  const { listList } = (await extra('accountant').findXyItemAuditList(XyItemAuditReq.from({ itemId: item.itemId }))).toObject()
  expect(listList.map(({ results }) => `${results!.surveyResult} ${results!.auditResult}`))
    .toEqual(['信息审核 agree', '村长/村支书审核 agree', '银行初审 reject', '信息审核 agree', '村长/村支书审核 agree', '银行初审 agree'])
})

it('lets the applicant pay a rejected premium again without creating a second drawdown', async () => {
  const { item, phone } = seeded('premiumSentBack')
  // The rejected premium is open again under the `payId` of the existing drawdown. `toMatchObject`
  // also compares the length of the array, so this is the applicant's only task.
  expect(await todo(phone)).toMatchObject([{ processdefinitionkey: 'xyloan_pay', businesskey: loansOf(item)[0]!.payId!.value }])
  // Without the id of the task, the service has to find the open premium by the application. The
  // new amount must replace that of the existing drawdown.
  await answer(item, 'agree', request => Object.assign(request, { taskId: '', pay: { ...request.pay, itemId: item.itemId, drawOnAmount: '5700' } }))()
  expect([item.itemState, loansOf(item).map(loan => loan.drawOnAmount!.value)]).toEqual(['21', ['5700']])
  expect((await todo('guaranteeCheck')).map(task => task.processdefinitionkey)).not.toContain('xyloan_pay')
})

it('limits a further drawdown to what is left of the credit line', async () => {
  const { item, phone } = seeded('disbursed')
  const draw = (drawOnAmount: string, who = phone, { itemId } = item) => flow(who).startDrawOn(XyItemLoan.from({ itemId, drawOnAmount }))
  // The credit line is 200,000 yuan and the first drawdown took 100,000, so this amount is refused
  // for being too small, not for exceeding the rest.
  await fails(draw('9999.99'), 3)
  await fails(draw('20000', 'test4'), 7)
  await fails(draw('20000', seeded('loan').phone, seeded('loan').item), 9)
  // The amount is reserved as soon as it is requested: 100,000 less 60,000 leaves 40,000, and one
  // cent more is refused.
  await draw('60000')
  await fails(draw('40000.01'), 3)

  decide(item)
  // A rejection at the payout neither ends the drawdown nor frees its amount: the task is open and
  // 40,000 are left as before.
  decide(item, 'reject')
  expect([waiting(item), item.usableAmount!.value, loansOf(item)[1]!.loanState]).toEqual([[key.loan], '40000', ''])
  // Pays out 4,999.50 less than requested, which goes back to the credit line: 40,000 plus
  // 4,999.50 is 44,999.50. The payouts add up to 100,000 plus 55,000.50, while the sum of the
  // drawdowns keeps the requested 60,000.
  await answer(item, 'agree', ({ loan }) => loan.loanAmount = '55000.5')()
  expect(item).toMatchObject({ usableAmount: { value: '44999.5' }, loanAmountSum: { value: '155000.5' }, drawOnAmountSum: { value: '160000' }, drawOnNum: 2 })

  repay(item, loansOf(item)[0]!)
  expect(item.itemState).toBe('39')
  repay(item, loansOf(item)[1]!)
  expect(item.itemState).toBe('49')
})

it('keeps instalments and balance consistent after proofs of payment and early repayments', async () => {
  const { item, phone } = seeded('disbursed')
  const loan = loansOf(item)[0]!
  const plan = plans.where({ loanId: loan.loanId }).all[0]!
  const rows = () => instalments.where({ refundId: plan.refundId }).all
  // The seeds repay two of the twelve instalments, so this is the first open one.
  const { historyId } = rows()[2]!
  const prove = (who: string, ...kinds: { category: string, text: string }[]) => extra(who).uploadRefundProve(XyItemRefundProve.from({ historyId, files: papers(...kinds) }))
  const prepay = (refundCapital: string) => extra(phone).savePrepayment(XyItemRefundInfo.from({ refundId: plan.refundId, totalRefundAmountNew: refundCapital, refundCapital, interest: '0' }))

  await prove(phone)
  expect(plan.remainPeriod).toBe(10)
  await prove(phone, loanFile.repayment)
  // The bank may replace the applicant's proof, but after that the applicant may not. One file is
  // left, and the instalment is counted once, so 9 remain.
  await prove('农信社放款', loanFile.repayment)
  await fails(prove(phone, loanFile.repayment), 7)
  await fails(prove('Harlu商银行放款', loanFile.repayment), 7)
  expect([plan.remainPeriod, plan.payBalance!.value, filesOf(historyId).listList.length]).toEqual([9, '76778.93', 1])

  // 76,778.93 less 20,000 leaves 56,778.93, and two instalments fewer. One cent above this balance
  // is refused, while exactly the balance settles the loan.
  await prepay('20000')
  expect([plan.remainPeriod, plan.payBalance!.value, loan.haveSettle]).toEqual([7, '56778.93', '01'])
  await fails(prepay('56778.94'), 3)
  await prepay('56778.93')
  expect([plan.remainPeriod, loan.haveSettle, item.itemState]).toEqual([0, '00', '49'])
  expect(sum(rows().map(row => row.refundAmountMonth)).toFixed(2)).toBe(plan.refundAmout!.value)
})

describe('the release of a loan from its guarantee', () => {
  it('can be requested once by applicants who have repaid their loan, and again after a rejection', async () => {
    const start = (stage: Stage, who = seeded(stage).phone) => flow(who).userStartRemove(UserStartRemoveDto.from({ loanId: loansOf(seeded(stage).item)[0]!.loanId }))
    await fails(start('disbursed'), 9)
    await fails(start('repaid', 'accountant'), 7)
    await start('repaid')
    await fails(start('repaid'), 9)
    decide(seeded('repaid').item, 'reject')
    await start('repaid')
  })

  it('needs only the guarantee company\'s approval if the bank starts it, and none if the guarantee company does', async () => {
    const { item } = seeded('drawnTwice')
    // Completes the review of the survey with which the seeds end, so that afterwards only tasks
    // of the release are open.
    agreeUntil(item)
    const [first, second] = loansOf(item)
    const byBank = (who: string) => flow(who).bankStartRemove(BankStartRemoveDto.from({ loanId: first!.loanId, audit: {}, files: papers(loanFile.settlement) }))
    await fails(byBank('Harlu商银行放款'), 7)
    await byBank('农信社初审')
    expect([first!.haveRemoveRun, waiting(item)]).toEqual(['00', [key.guaranteeRemove]])
    // Has to be read while the task is open, because `openTasksOf` no longer gives it after the
    // decision.
    const { protectId } = openTasksOf(item)[0]!
    decide(item)
    expect(filesOf(protectId).listList).toHaveLength(1)

    // Decides on a release without a task. A rejection leaves the loan as it is, so the guarantee
    // company can still agree later. After that, another decision is refused.
    const atOnce = (who: string, result: string) =>
      flow(who).removeAudit(RemoveAuditDto.from({ protect: { loanId: second!.loanId, protectType: '03', protectDate: dayIn() }, audit: { result } }))
    await fails(atOnce('农信社放款', 'agree'), 7)
    await atOnce('guaranteeFirst', 'reject')
    expect(runningItemOf(applicantOf(item))).toBe(item)
    await atOnce('guaranteeFirst', 'agree')
    await fails(atOnce('guaranteeFirst', 'agree'), 9)
    expect(loansOf(item).map(loan => loan.loanState + loan.haveRemoveRun)).toEqual(['0101', '0101'])
  })
})

it('numbers the surveys of a loan consecutively, and lets the staff change or delete only drafts', async () => {
  const { item } = seeded('disbursed')
  const loan = loansOf(item)[0]!
  const own = () => surveys.where({ loanId: loan.loanId }).all
  const save = (who: string, survey: object) => extra(who).saveAfterSurvey(XyItemAfterSurveyFiles.from({ survey }))
  const remove = (afterId: unknown) => flow('guaranteeFirst').deleteAfterSurvey(AfterSurveyTask.from({ surveyfiles: { survey: { afterId: afterId as never } } }))

  await fails(save('农信社放款', { loanId: loan.loanId }), 7)
  // Tries to set the number and the state, and sends an empty date. The seeds already contain one
  // draft, so this survey gets number 2. It stays a draft, and zero seconds are stored as no date.
  await save('guaranteeFirst', { loanId: loan.loanId, surveytype: 9, afterState: '00', surveyDate: { seconds: 0 } })
  expect(own()[1]).toMatchObject({ surveytype: 2, afterState: '01', surveyDate: undefined })
  await remove(own()[0]!.afterId)
  const { afterId } = own()[0]!
  const report = () => flow('guaranteeFirst').sendAfterSurvey(AfterSurveyTask.from({ surveyfiles: { survey: { afterId, suggestRiskLevel: '关注', surveyDate: dayIn() } } }))
  await report()
  for (const again of [report, () => save('guaranteeFirst', { afterId }), () => remove(afterId)])
    await fails(again(), 9)
  // A rejection also completes the review. It is stored in the survey, which does not become a
  // draft again.
  decide(item, 'reject')
  expect([own(), loan.afterSurveyNum]).toMatchObject([[{ surveytype: 1, afterState: '00', suggestRiskLevel: '关注', reviewresult: 'reject' }], 1])
})

it('shows a loan application only to its applicant and to the staff of its bank, the village and the guarantee company', async () => {
  const { item, phone } = seeded('disbursed')
  const { itemId } = item
  const { loanId, payId } = loansOf(item)[0]!
  const reads = (who: string) => [
    extra(who).getItemBaseInfo(idOf(item)),
    extra(who).findXyItemAuditList(XyItemAuditReq.from({ itemId })),
    extra(who).findXyItemLoanFileById(StringValue.of(loanId!.value)),
    flow(who).getCheckItemInfo(StringValue.of(payId!.value)),
    flow(who).findDrawInfoById(idOf(item)),
    plain(who).findXyItemFileList(XyItemFileReq.from({ itemId })),
    plain(who).findXyItemLoanList(XyItemLoanReq.from({ itemId })),
    plain(who).findXyItemRefundByLoanId(UUIDValue.of(loanId!.value)),
  ]
  for (const who of [phone, '农信社复审', 'accountant', 'guaranteeCheck'])
    await Promise.all(reads(who))
  // Checks each read separately, because one refusal among them would hide a reply to another.
  for (const who of ['test4', 'test5', 'judge', 'Harlu商银行初审'])
    await Promise.all(reads(who).map(read => fails(read, 7)))

  await fails(extra('guaranteeCheck').getItemBaseInfo(idOf(seeded('draft').item)), 7)
  await fails(extra('test4').findItemInfoDtoPage(new XyItemInfoReq()), 7)
  await fails(extra('test4').findWishItem(new WishItemReq()), 7)
  await fails(extra('农信社初审').findAfterSurvey(new AfterSurveyReq()), 7)
  await fails(flow('test4').findUsersByRoleName(StringValue.of('judge')), 7)
  await fails(flow('test4').deployResource(new DeployReq()), 7)
  // Four stories use this bank. Only the one of 120,000 yuan has been paid out, with a drawdown of
  // 60,000, so the total leaves out the amounts of the others.
  expect((await extra('Harlu商银行初审').findItemInfoDtoPage(new XyItemInfoReq())).toObject().totalDto).toEqual({ recordCount: 4, totalAmount: { value: '60000' } })
})

it('lets bank staff mark a loan application as interesting for their own bank, but not change the marks of other banks', async () => {
  const { item, phone } = seeded('bankApproval')
  const marks = async () => (await extra(phone).findItemBankWishInfo(new UUIDValue())).toObject().banks!.listList.map(bank => bank.wishId?.value)
  const [, others] = await marks()
  await fails(plain('农信社初审').deleteXyItemBank(UUIDValue.of(others)), 7)
  // The request names the other bank, but the mark is stored for the bank of the user.
  await plain('农信社初审').addXyItemBank(XyItemBank.from({ itemId: item.itemId, bankId: accountOf('Harlu商银行初审').organId }))
  // A mark belongs to the bank and not to one person: a colleague of the user who set it may
  // delete it.
  await plain('Harlu商银行审批').deleteXyItemBank(UUIDValue.of(others))
  expect(await marks()).toEqual([expect.any(String), undefined])
})
