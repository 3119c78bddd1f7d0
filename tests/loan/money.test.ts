/*
 * Checks the amounts that the loan pages accept, send and show, and the loan states that decide
 * which actions a user gets. Most tests start from a prepared stage. Where a special reply is
 * needed, `platform.answer` supplies it before the page that asks for it is opened. The results
 * are read from the page or from the last request, which shows the exact text of an amount.
 */
import { agreeUntil } from '@platform/xyloan/play'
import { loansOf, plans } from '@platform/xyloan/records'
import { seeded } from '@platform/xyloan/seeds'
import { xyloanActivitiService, xyloanExtraService, xyloanService } from '@proto/xyloan/service'
import { choose, expect, field, fill, givePicture, it, platform, press, sees, signIn, text, top } from '../app'
import { actOnDrawdown, askRelease, cardNumber, fillPremium, loanPages, openCreditLine, repayEarly, seesProgress, sendRepayment, startApplication } from './applicant'

it('sends the exact premium, and the card number as typed', async ({ page }) => {
  const { item, phone } = seeded('pay')
  await signIn(page, phone)
  // `getRuntimeItem` first returns another person's application, and the app stores its id. The page 额度记录 must replace this id, so that the
  // user pays the premium of their own application.
  const running = [seeded('draft').item]
  // `pop` empties the list, so the first call returns the other person's application and later
  // calls return the user's own.
  platform.answer(xyloanExtraService, { getRuntimeItem: () => ({ xyItem: running.pop() ?? item }) })
  await openCreditLine(page)
  await press(page, '缴纳保费')
  await sees(page, '3,784.00')
  await fillPremium(page, { drawOn: '34.41' })
  // Replaces the last digit, so that the repeated card number differs from the first. This works
  // as long as the real number does not end in 6.
  await fill(page, { 收款卡号: `${cardNumber.slice(0, -1)}6` })
  await sees(page, '支用金额小于等于审批金额', '两次输入的卡号不相等')
  await fill(page, { 支用金额: '0' })
  await sees(page, '支用金额必须大于0')
  await fill(page, { 支用金额: '10.57', 收款卡号: cardNumber })
  await press(page, '确认并提交')
  await sees(page, '可借额度')
  // The page shows 3,784.00, but the request must carry no separator. The drawdown is typed in
  // units of 10000, so 10.57 has to arrive as exactly 105700.
  expect(platform.lastRequest(xyloanActivitiService, 'doPay')!.pay).toMatchObject({ paidInAmount: { value: '3784.00' }, drawOnAmount: { value: '105700' }, creditCardNumber: cardNumber })
  expect(await text(page, '缴纳保费').count()).toBe(0)
  await seesProgress(page, '缴费中', '申请中')
})

// A missing amount and "0" both mean that no limit is known. Treating 0 as the limit would refuse
// every drawdown.
it.for([undefined, { value: '0' }])('accepts any first drawdown if the service returns no approved amount, or 0: %o', async (assureApprovalAmount, { page }) => {
  const { item, phone } = seeded('pay')
  // Overrides only the approved amount and keeps the rest of the prepared item. `doPay` replies
  // with an empty message, which must still count as success.
  platform.answer(xyloanActivitiService, { getPayItemInfo: () => ({ item: { ...item, assureApprovalAmount } }), doPay: () => ({}) })
  await signIn(page, phone, `${loanPages}/myloan/pay`)
  await fillPremium(page, { drawOn: '5' })
  await press(page, '确认并提交')
  await sees(page, '提交成功')
})

it.for([
  ['whose application has been approved', 'pay'],
  ['whose premium was sent back', 'premiumSentBack'],
] as const)('leads a user %s to the payment of the premium', async ([, stage], { page }) => {
  await signIn(page, seeded(stage).phone)
  await seesProgress(page)
  await sees(page, '请在“我的贷款—额度记录”中缴纳保费。')
  // Starting an application must lead to the unpaid premium instead of a second application.
  await startApplication(page)
  await sees(page, '您的申请已通过审批，请缴纳保费', '可借额度')
  await press(page, '缴纳保费')
  await sees(page, '应缴保费')
})

it('allows a drawdown up to the remaining credit, but not above it', async ({ page }) => {
  const { item, phone } = seeded('disbursed')
  // Some services write 100000 as "1E+5".
  item.usableAmount = { value: '1E+5' }
  await signIn(page, phone, `${loanPages}/myloan/loanRecord`)
  await press(page, '再次支用')
  // One above the limit is refused and the limit itself is accepted. Both depend on reading "1E+5"
  // as the number 100000.
  await fill(page, { 使用金额: '100001' })
  await press(page, '确认')
  await page.getByRole('alert').getByText('使用金额不能超过可借金额').waitFor()
  await fill(page, { 使用金额: '100000' })
  await press(page, '确认')
  await sees(page, '提交成功')
  // The whole credit is used up, so the button for another drawdown must disappear.
  await text(page, '再次支用').waitFor({ state: 'hidden' })
  await seesProgress(page, '缴费成功', '放款成功', '申请中')
})

it('stores a drawdown and a premium only once although their replies are lost', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  await signIn(page, seeded('disbursed').phone, `${loanPages}/myloan/loanRecord`)
  platform.trouble('startDrawOn', 'lost')
  await press(page, '再次支用')
  await fill(page, { 使用金额: '30000' })
  await press(page, '确认')
  // 100000 less 30000 leaves 70000. A repeated write would leave 40000.
  await sees(page, '提交成功', /70000(\.0+)?元/)
  // The dialog must close, so that the user cannot send the same amount again.
  await field(page, '使用金额').waitFor({ state: 'hidden' })

  // Signs in as another user on the same page, because the premium belongs to a different stage
  // than the drawdown.
  await signIn(page, seeded('pay').phone, `${loanPages}/myloan/pay`)
  platform.trouble('doPay', 'lost')
  await fillPremium(page)
  await press(page, '确认并提交')
  await sees(page, '提交成功', '贷款额度')
  expect(await text(page, '缴纳保费').count()).toBe(0)
})

it('shows no numbers and no submit button when the platform returns an empty record', async ({ page }) => {
  await signIn(page, seeded('pay').phone)
  const empty = () => ({})
  platform.answer(xyloanService, { findXyItemRefundByLoanId: empty })
  platform.answer(xyloanActivitiService, { getPayItemInfo: empty })
  platform.answer(xyloanExtraService, { findXyItemRefundHistoryFileById: empty, getAddCredit: empty, getItemBaseInfo: empty })
  // Pairs each route with the notice it must show. The ids in the addresses can be arbitrary,
  // because the replies are empty anyway.
  for (const [route, words] of Object.entries({
    'myloan/pay': '暂无缴费信息',
    'application/addCredit': '暂无进行中的贷款申请',
    'myloan/repayment?loanId=1': '暂无还款计划',
    'application/application?status=编辑': '暂无进行中的贷款申请',
    'myloan/repaymentProof?historyId=1': '暂无还款记录',
  })) {
    await page.goto(`/#${loanPages}/${route}`)
    await sees(page, words)
    // A digit would betray a default such as 0 shown as a real amount or date. The route is passed
    // as the message, so a failure names the page.
    expect(await top(page).textContent(), route).not.toMatch(/\d|提交|马上借|提前还款/)
  }
})

it('accepts an early repayment up to the principal of the loan, but not above it', async ({ page }) => {
  const { item, phone } = seeded('disbursed')
  // The principal is stored as text, so it can be typed into the form unchanged. Ten times that
  // value is certainly above the limit.
  const capital = plans.where({ loanId: loansOf(item)[0]!.loanId }).all[0]!.capital!.value
  platform.answer(xyloanExtraService, { savePrepayment: () => ({}) })
  await signIn(page, phone)
  await sendRepayment(page, { capital: `${Number(capital) * 10}`, interest: '10' })
  await sees(page, '不能超过贷款本金')
  // The app must refuse the amount itself, before any request goes out.
  expect(platform.lastRequest(xyloanExtraService, 'savePrepayment')).toBeUndefined()
  // Corrects only the principal. The interest stays in the form from the first attempt.
  await fill(page, { 还款本金: capital })
  await press(page, '提交')
  await sees(page, '提交成功')
})

it('lets the user upload the proof of an instalment only once', async ({ page }) => {
  await signIn(page, seeded('disbursed').phone)
  await actOnDrawdown(page, '上传还款证明')
  await sees(page, '每月固定日期', '10期')
  await press(page, '自动还款')
  await top(page).getByRole('button', { name: '上传证明' }).first().click()
  // Submitting without a picture must bring up a warning. Cancelling it leads back to the form,
  // where the picture can still be added.
  await press(page, '提交')
  await sees(page, '没有添加图片')
  await press(page, '取消')
  await givePicture(page)
  await top(page).getByRole('button', { name: '查看图片' }).waitFor()
  await press(page, '提交')
  // `exact` keeps the buttons for viewing a picture out of the count. The index starts at 0, so
  // this is the third button.
  await top(page).getByRole('button', { name: '查看', exact: true }).nth(2).click()
  await top(page).getByRole('button', { name: '查看图片' }).waitFor()
  // A stored proof is read-only: it offers neither submitting nor adding a picture.
  expect(await top(page).getByRole('button', { name: /提交|添加图片/ }).count()).toBe(0)
  await press(page, '返回')
  await sees(page, '银行的还款凭证')
  await press(page, '返回')
  // The plan showed 10 instalments before the proof. With one of them proved, 9 are left.
  await sees(page, '9期')
})

it('releases a guarantee only after the loan is repaid', async ({ page }) => {
  const { item, phone } = seeded('disbursedByOtherBank')
  const plan = plans.where({ loanId: loansOf(item)[0]!.loanId }).all[0]!
  await signIn(page, phone)
  await actOnDrawdown(page, '发起解保')
  await sees(page, '贷款还清后才能申请解保')
  expect(await text(page, '提交').count()).toBe(0)

  // Repays the full principal and interest of the plan, which is the condition for the release
  // refused above.
  await repayEarly(page, { capital: plan.capital!.value, interest: plan.interest!.value })
  await askRelease(page)
  await sees(page, '解保中')
  expect(platform.lastRequest(xyloanActivitiService, 'userStartRemove')).toMatchObject({ itemId: item.itemId, haveRemoveProve: '是', files: { listList: [] } })
  expect(await top(page).getByRole('button', { name: '解保中' }).isDisabled()).toBe(true)
  // Moves the release forward in the records without the page knowing, hence the reload before the
  // final state is checked.
  agreeUntil(item)
  await page.reload()
  await sees(page, '解保成功')
})

it('shows that an application was sent back, was refused or is not submitted yet', async ({ phoneOf }) => {
  await seesProgress(await phoneOf(seeded('sentBack').phone), '审批驳回')
  await seesProgress(await phoneOf(seeded('refused').phone), '审批否决')
  const page = await phoneOf(seeded('draft').phone, `${loanPages}/myloan/progress`)
  await sees(page, '尚未提交审核')
  // Without an approved amount the page shows a dash, since a 0 would look like a decision.
  expect(await top(page).textContent()).toContain('审批金额：-')
})

it('shows that the bank has paid out a drawdown, even if its state code equals that of a new drawdown', async ({ page }) => {
  // Both drawdowns have the same `loanOpState`. Only `loanState` tells them apart, so the app must
  // not judge by the first field alone.
  platform.answer(xyloanExtraService, { getApplyProgress: () => ({ list: { resultsList: [{ loanOpState: '00', loanState: '00' }, { loanOpState: '00' }] } }) })
  await signIn(page, 'test4')
  await seesProgress(page, '放款成功', '申请中')
})

it('asks users to phone the bank if they want to change to another one', async ({ page }) => {
  await signIn(page, seeded('bankApproval').phone, `${loanPages}/myloan/changeBank`)
  await choose(page, '变更贷款银行：', 'Harlu商银行')
  await press(page, '提交')
  await sees(page, '请电话联系银行办理')
})

it('shows a drawdown that has not been paid out yet, also if a refused application comes first', async ({ page }) => {
  platform.answer(xyloanExtraService, {
    getLoanRecord: () => ({
      itemloanrecordList: [{ item: { subjectName: '被拒的申请' } }, {
        item: { subjectName: '王春生', applyDate: {} },
        loanrecord: {
          loandtosList: [
            { loanStartDate: {}, loanEndDate: {} },
            // The payout has failed. The bank's form (银行放款) asks for an amount and dates all the same.
            { loanOpState: '01', loanAmount: { value: '60000' }, loanPeriod: 12, loanStartDate: { seconds: Date.UTC(2023, 4, 1) }, loanEndDate: { seconds: Date.UTC(2024, 4, 1) } },
          ],
        },
      }],
    }),
  })
  await signIn(page, 'test4', `${loanPages}/myloan/quotaRecord`)
  await sees(page, '王春生', '待放款')
  // Both drawdowns count as not paid out: the one without any state and the one whose payout
  // failed.
  expect(await text(page, '待放款').count()).toBe(2)
  // 1970 would come from an empty date, 0个月 from a missing period, and 2023 and 12 from the failed
  // payout, whose terms do not apply.
  expect(await top(page).textContent()).not.toMatch(/1970|2023|0个月|12|上传还款证明/)
})

it('shows the drawdowns of the latest application, also if the service lists it last', async ({ page }) => {
  // `Date.UTC` returns milliseconds and counts months from 0, so 4 is May. The date expected below
  // shows that the app reads `seconds` in this unit.
  const lent = (subjectName: string, year: number) => ({ item: { subjectName, applyDate: { seconds: Date.UTC(year, 4, 1) } }, loanrecord: { loandtosList: [{}] } })
  platform.answer(xyloanExtraService, { getLoanRecord: () => ({ itemloanrecordList: [lent('王春生', 2022), lent('王春生果园', 2024)] }) })
  await signIn(page, 'test4', `${loanPages}/myloan/quotaRecord`)
  await sees(page, '王春生果园', '2024-05-01')
})
