/*
 * Takes a single loan through its whole life, with the applicant on one phone and all staff
 * members in turn on another. Each step works on what the previous one left on the platform, so
 * the order is fixed and a failure stops everything after it. Between the tasks, the applicant's
 * progress page shows whether the decision has arrived. The amounts typed early on come back later
 * as computed premium, interest and remaining credit.
 */
import type { Page } from 'playwright-core'
import { accountOf } from '@platform/users'
import { itemsOf } from '@platform/xyloan/access'
import { loansOf } from '@platform/xyloan/records'
import { choose, expect, fill, it, press, sees, signIn, top } from '../app'
import { actOnDrawdown, apply, askRelease, cardNumber, handIn, openCreditLine, payPremium, repayEarly, seesProgress } from '../loan/applicant'
import { admitted, answerAll, attach, chooseDay, fillAppraisal, fillDisbursement, giveVerdict, openTask, picturesOf, released, staffPages, submit } from './staff'

const judges = ['贷款：评议员（一）', '贷款：评议员（二）', '贷款：评议员（三）']

it('handles a loan from start to end: the application, all tasks of the staff, the repayment and the release of the guarantee', { timeout: 400_000 }, async ({ page: applicant, phoneOf }) => {
  const staff = await phoneOf('accountant')
  /** Signs the staff member in, opens their task for this loan, and completes it with `work`. */
  async function task(account: string, work: (page: Page) => Promise<unknown>) {
    // The same phone is used for all accounts, so each task begins with a new sign-in.
    await signIn(staff, account, `${staffPages}/index/other`)
    await press(staff, '待办事项')
    await openTask(staff, '王春生')
    await work(staff)
  }
  // Unlike `task`, this submits the form itself, so `work` must only fill it in. The texts in
  // `read` are checked on their tab first, before 去审核 leads to the form.
  const review = (account: string, work: (page: Page) => Promise<unknown>, read?: [tab: string, ...texts: string[]]) => task(account, async (page) => {
    if (read) {
      await press(page, read[0], 'tab')
      await sees(page, ...read.slice(1))
    }
    await press(page, '去审核')
    await work(page)
    await submit(page)
  })

  await signIn(applicant, 'test4')
  await apply(applicant, { amount: '36', bank: '农信社' })
  await handIn(applicant)
  await seesProgress(applicant, '申请中')

  await review('accountant', giveVerdict, ['基础信息', '36万元'])
  await seesProgress(applicant, '审批中')

  await task('accountant', async (page) => {
    await fill(page, { 主题: '王春生担保项目评议' })
    for (const index of judges.keys())
      await top(page).getByRole('checkbox').nth(index).click()
    await press(page, accountOf('villageApproval').realName, 'radio')
    await submit(page, '发起评议')
  })
  for (const judge of judges) {
    await task(judge, async (page) => {
      await sees(page, '申请主体：王春生')
      // The second of three appraisers asks for another round, so two of three agree. The review
      // that follows shows this as 66%, with nobody refusing.
      await fillAppraisal(page, judge === judges[1] ? '复议' : '同意')
      await submit(page)
    })
  }
  await review('villageApproval', giveVerdict, ['村民评价', '同意率 66%', '3人参加评议', '否决0人'])

  await review('农信社初审', async (page) => {
    await answerAll(page, { ...admitted, 风险是否可控: '是' })
    await fill(page, { 其他情况: '果园已挂果' })
    await attach(page, '征信报告')
    await giveVerdict(page)
  })
  await review('农信社复审', async (page) => {
    await fill(page, { 审查发现问题: '无', 审查发现问题落实情况: '无需整改' })
    await answerAll(page, { 担保项目是否合规: '是', 风险评价是否合理: '是' })
    await giveVerdict(page)
  }, ['历史审批意见', '银行初审（', '调查结论：', '客户申请贷款（王春生）'])
  await review('农信社审批', async (page) => {
    await answerAll(page, { 审核结果: '同意' })
    // 34.4 is in units of 10,000 yuan. The bank grants less than the 36 applied for, and the
    // guarantee company later sees 344,000.00元.
    await fill(page, { 授信金额: '34.4', 贷款利率: '4.35', 授信期限: '12' })
    await chooseDay(page, '授信开始日期')
    // The end has to be later than the start, which was chosen without this option.
    await chooseDay(page, '授信结束日期', { nextYear: true })
  }, ['银行审查报告', '果园已挂果'])
  await seesProgress(applicant, '审批中')

  await review('guaranteeFirst', async (page) => {
    await sees(page, '34.4万元')
    await picturesOf(page, '征信报告').waitFor()
    await answerAll(page, { ...admitted, 反担保是否适当: '是' })
    await giveVerdict(page)
  }, ['历史审批意见', '344,000.00元', '4.35%', '的36万元的贷款申请'])
  await review('guaranteeApproval', async (page) => {
    await giveVerdict(page)
    // These terms set the premium: 1.1 % of 344,000 yuan is 3,784 yuan, the amount that staff
    // check after the payment.
    await fill(page, { 担保金额: '34.4', 担保费率: '1.1', 担保期限: '12' })
  }, ['Brenmark审查报告', '反担保是否适当'])
  await seesProgress(applicant, '审批成功')

  // Pays the premium and asks for the first drawdown of 105,700 yuan in one step, which is why two
  // `guaranteeCheck` tasks follow.
  await payPremium(applicant, { drawOn: '10.57' })
  await seesProgress(applicant, '缴费中', '申请中')
  await task('guaranteeCheck', async (page) => {
    await sees(page, /^\s*3784元/, '3,784.00元')
    await fill(page, { 实缴保费: '3784', 多交金额: '0' })
    await giveVerdict(page)
    await submit(page)
  })
  await task('guaranteeCheck', async (page) => {
    await sees(page, '10.57万元')
    await fill(page, { 确认放款金额: '10.57' })
    await attach(page, '上传确认函')
    await submit(page)
  })
  await seesProgress(applicant, '缴费成功', '审批成功')
  await task('农信社放款', async (page) => {
    await sees(page, cardNumber, '农信社')
    await picturesOf(page, '确认函').waitFor()
    await fillDisbursement(page, '10.57')
    await submit(page)
  })
  await seesProgress(applicant, '缴费成功', '放款成功')
  await openCreditLine(applicant)
  // What is left of the credit: 344,000 - 105,700 = 238,300 yuan.
  await sees(applicant, '238300')

  // The user owes 105,700 yuan and the interest for one year at 4.35 %.
  await actOnDrawdown(applicant, '上传还款证明')
  // Interest is 105,700 * 4.35 % = 4,597.95 yuan; together with the capital that makes 110,297.95.
  await sees(applicant, '110297.95元')
  await repayEarly(applicant, { capital: '105700', interest: '4597.95' })
  await askRelease(applicant)

  await task('农信社放款', async (page) => {
    await attach(page, '结清证明')
    await giveVerdict(page)
    await submit(page, '提交', '已办事项')
  })
  await task('guaranteeCheck', async (page) => {
    await sees(page, '105,700.00元')
    await picturesOf(page, '结清证明').waitFor()
    await choose(page, '解保类型', '提前解保')
    await answerAll(page, released)
    await chooseDay(page, '解保日期')
    await giveVerdict(page, '正常')
    await submit(page)
  })

  // The applicant's page was opened before staff finished the release, so it is loaded again to
  // get the new state.
  await applicant.reload()
  await top(applicant).getByText('解保成功').waitFor()
  const item = itemsOf(accountOf('test4'))[0]!
  // The expected array has one element, so the check also fails if a second drawdown was stored.
  expect([item.itemState, loansOf(item)]).toMatchObject(['49', [{ loanAmount: { value: '105700' }, loanState: '01' }]])
})
