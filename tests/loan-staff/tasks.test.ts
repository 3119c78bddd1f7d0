/*
 * Runs the staff pages of the loan app against a simulated platform, and checks both what the user
 * sees and what the app sends. A typical test calls `openAs` to sign in and open the task of a
 * seeded application, works through the page helpers, and then reads the last request or the
 * application's record. That record is shared with the platform, so a test can change it to play a
 * colleague, or read it to see the effect of a request. Replies are replaced with
 * `platform.answer` or broken with `platform.trouble` before the step that needs them, and tests
 * that provoke failures first add the expected messages to `allowedErrors`.
 */
import type { Stage } from '@platform/xyloan/seeds'
import type { Page } from 'playwright-core'
import { loanFile, taskKey } from '@codes/xyloan'
import { accountOf } from '@platform/users'
import { decide } from '@platform/xyloan/play'
import { loansOf, openTasksOf, subjectOf } from '@platform/xyloan/records'
import { seeded } from '@platform/xyloan/seeds'
import { xyloanActivitiService, xyloanExtraService } from '@proto/xyloan/service'
import { choose, elapse, expect, field, fill, it, platform, press, sees, signIn, stopClock, text, top } from '../app'
import { tapRow } from '../loan/applicant'
import { admitted, answerAll, attach, cardOf, chooseDay, detach, fillAppraisal, fillDisbursement, giveVerdict, openTask, picturesOf, staffPages, submit, taskList } from './staff'

/**
 * Finds the task by the subject name of the application seeded for `stage`, so `account` must be
 * one that has this task in its list. The result is the platform's own record, not a snapshot:
 * after a submission, `item.itemState` shows the new state.
 */
async function openAs(page: Page, account: string, stage: Stage) {
  const { item } = seeded(stage)
  await signIn(page, account, taskList)
  await openTask(page, item.subjectName)
  return item
}

/**
 * Gives `undefined` as long as the app has not called the method, which is how tests prove that a
 * form was held back. It covers one service only; requests to `xyloanExtraService` are read with
 * `platform.lastRequest` directly.
 */
const sent = <Name extends keyof typeof xyloanActivitiService.methods>(method: Name) => platform.lastRequest(xyloanActivitiService, method)

it('shows staff the tiles of their roles, and refuses the project query to an appraiser', async ({ page, phoneOf }) => {
  const tilesOf = async (page: Page) => {
    // `allInnerTexts` reads the page at once without waiting, so the home page must be visible
    // first. Joining the texts also makes the test check the order of the tiles.
    await sees(page, '返回首页')
    return (await top(page).locator('.tiles button').allInnerTexts()).join(' ')
  }
  accountOf('judge').roles = ['guaranteeCheck', 'judge']
  await signIn(page, '贷款：评议员（一）')
  await press(page, '担保贷款')
  expect(await tilesOf(page)).toBe('待办事项 已办事项 项目查询 保后管理 办事指南')
  await press(page, '项目查询')
  await sees(page, '暂无权限')
  await press(page, '已办事项')
  await sees(page, '贷款审批')

  // The two bank accounts differ in one tile: 任务池 is there for the first reviewer, but not for the
  // account that pays out.
  expect(await tilesOf(await phoneOf('农信社初审', `${staffPages}/index/other`))).toBe('待办事项 已办事项 项目查询 任务池 办事指南')
  expect(await tilesOf(await phoneOf('农信社放款', `${staffPages}/index/other`))).toBe('待办事项 已办事项 项目查询 办事指南')
})

it('shows no button for a task that has no page in the app', async ({ page }) => {
  platform.answer(xyloanActivitiService, { getTodoList: () => ({ tasklistList: [{ id: '1', subjectName: '张三', name: '归档', taskdefinitionkey: 'userTask_file' }] }) })
  await signIn(page, 'accountant', taskList)
  // `count()` does not wait. Without this line, the expected 0 would also be found while the list
  // is still loading.
  await sees(page, '归档')
  expect(await cardOf(page, '张三').getByRole('button').count()).toBe(0)
})

it('requires a reason for refusing a loan, and sends the refusal without the loan terms that the user typed before', async ({ page }) => {
  const item = await openAs(page, '农信社审批', 'bankApproval')
  await press(page, '去审核')
  await answerAll(page, { 审核结果: '同意' })
  // Choosing 同意 fills in the comment by itself, from the applicant's name, a date and the amount
  // applied for.
  expect(await field(page, '审核意见').inputValue()).toMatch(new RegExp(`^同意"${item.subjectName}"于\\d{4}-\\d\\d-\\d\\d的12万元的贷款申请$`))
  await fill(page, { 授信金额: '十二', 贷款利率: '4.35' })
  await press(page, '提交')
  await sees(page, '格式错误')
  await top(page).locator('.van-field__error-message', { hasText: '请选择授信结束日期' }).waitFor()
  // Both dates are chosen without `nextYear`, so the end does not come after the start and the
  // form must complain.
  await chooseDay(page, '授信开始日期')
  await chooseDay(page, '授信结束日期')
  await sees(page, '结束日期必须晚于开始日期')

  // The switch to 否决 must also drop the automatic comment of consent. Otherwise the form would
  // have a comment, and the message about the missing reason would not appear.
  await answerAll(page, { 审核结果: '否决' })
  await press(page, '提交')
  await top(page).locator('.van-field__error-message', { hasText: '请选择审核意见' }).waitFor()
  expect(sent('allAudit')).toBeUndefined()
  await choose(page, '审核意见', '征信有问题')
  await submit(page)
  // The amount, the rate and the start date were all entered above. The empty strings and the 0
  // show that none of them leaves the form with a refusal.
  expect(sent('allAudit')!.audit).toMatchObject({
    itemId: item.itemId,
    auditResult: 'refuse',
    auditComment: '征信有问题',
    bankApprovalAmount: { value: '' },
    bankLoanRate: { value: '' },
    bankLifeStartDate: { seconds: 0 },
  })
  expect(item.itemState).toBe('99')
  // The request contains the date of the application without the time.
  const startDate = sent('allAudit')!.audit!.startDate!.seconds
  // Despite its name, `seconds` holds milliseconds: 86,400,000 of them make a day. An application
  // made at 1,700,000,000,000 would be sent as 1,699,920,000,000, which leaves no remainder and is
  // 80,000,000 away, less than a day.
  expect([startDate % 86_400_000, Math.abs(startDate - item.applyDate!.seconds) < 86_400_000]).toEqual([0, true])
})

// The first two fields have a fixed maximum, while the last two are compared with an earlier
// amount of the same drawdown. An input of 50000 would mean 500,000,000 yuan in these fields, so
// it breaks both kinds of limit.
it.for<[field: string, stage: Stage, account: string, error: string]>([
  ['授信金额', 'bankApproval', '农信社审批', '最多344万'],
  ['担保金额', 'guaranteeApproval', 'guaranteeApproval', '最多344万'],
  ['确认放款金额', 'confirm', 'guaranteeCheck', '不能超过本次支用金额'],
  ['银行实际放款金额', 'loan', '农信社放款', '不能超过本次确认金额'],
])('refuses an amount in yuan in the field "%s", which is in units of 10,000 yuan', async ([name, stage, account, error], { page }) => {
  platform.answer(xyloanActivitiService, { issuedConfirmation: () => ({}) })
  await openAs(page, account, stage)
  // The two review forms show their amount only behind 去审核 and after the verdict 同意; the other two
  // forms are open from the start.
  if (error === '最多344万') {
    await press(page, '去审核')
    await answerAll(page, { 审核结果: '同意' })
  }
  await fill(page, { [name]: '50000' })
  await press(page, '提交')
  await sees(page, error)
  expect(sent('issuedConfirmation')).toBeUndefined()
})

it('reports that a colleague has already completed the task, and keeps the reviewer\'s input', async ({ page, allowedErrors }) => {
  allowedErrors.push(/该任务已处理/)
  const item = await openAs(page, 'accountant', 'infoAudit')
  await press(page, '去审核')
  await giveVerdict(page, '驳回', '缺户口本')
  // Completes the task directly on the platform, as a colleague would. It has to happen after the
  // form is filled in and before the submission, so that the app sends a verdict for a task that
  // is already closed.
  decide(item)
  await press(page, '提交')
  await sees(page, '提交失败：该任务已处理')
  // State 11 comes from the colleague's decision. The reviewer's 驳回 would have led to 12, as in
  // the test of the first stored verdict below.
  expect([await field(page, '审核意见').inputValue(), item.itemState]).toEqual(['缺户口本', '11'])
})

// Each row changes one property of a stored verdict that would otherwise match. The last value
// tells whether the app may still take that verdict for the one it has just sent.
it.for([
  ['finds the stored verdict', {}, true],
  ['finds the stored verdict by the name of the reviewer', { auditUserId: undefined }, true],
  ['ignores a different verdict of the same reviewer', { auditResult: 'agree' }, false],
  ['ignores the same verdict of a colleague', { auditUserId: { value: 'colleague' } }, false],
  ['ignores the same verdict of last week', { auditDate: { seconds: Date.now() - 604_800_000 } }, false],
  ['ignores the same verdict from before the application was sent back', { auditDate: { seconds: Date.now() - 60_000 } }, false],
] as const)('after the reply to a verdict is lost, %s', async ([, differs, isDone], { page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  // The task was opened 10 seconds ago. A verdict stored now can belong to it, but the one dated
  // 60 seconds ago in the last row must come from an earlier round.
  openTasksOf(seeded('infoAudit').item)[0]!.openedAt = Date.now() - 10_000
  await openAs(page, 'accountant', 'infoAudit')
  await press(page, '去审核')
  // The trailing space is deliberate: the stored comment has none, and the two must still count as
  // equal.
  await giveVerdict(page, '驳回', '缺户口本 ')
  const { userId, realName } = accountOf('accountant')
  // `differs` is spread last so that it wins over the matching values. With `auditUserId:
  // undefined`, only `auditUsername` is left to identify the reviewer.
  const results = { auditType: taskKey.infoAudit, auditResult: 'reject', auditComment: '缺户口本', auditDate: { seconds: Date.now() }, auditUserId: { value: userId }, auditUsername: realName, ...differs }
  platform.answer(xyloanExtraService, { findXyItemAuditList: () => ({ listList: [{ results }] }) })
  // The app gets no usable reply, so it has to look in the audit list to find out whether its
  // verdict was stored.
  platform.trouble('accountantAudit', { http: 504 })
  await press(page, '提交')
  await sees(page, isDone ? '提交成功' : '可能已经成功')
})

it('after a lost reply, reports that the first verdict was stored, and does not send a second one', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  const item = await openAs(page, 'accountant', 'infoAudit')
  await press(page, '去审核')
  await giveVerdict(page, '驳回', '缺户口本')
  platform.trouble('accountantAudit', 'lost')
  // 14 is the gRPC status UNAVAILABLE. As the lookup fails too, the app cannot tell what happened
  // to the first verdict, and the user is free to choose a different one.
  platform.trouble('findXyItemAuditList', 14, 2)
  await press(page, '提交')
  await press(page, '我知道了')
  await giveVerdict(page, '同意')
  await press(page, '提交')
  await sees(page, /^上次提交已经成功/)
  // State 12 belongs to the first verdict, 驳回, so the later 同意 had no effect.
  expect(item.itemState).toBe('12')
})

it('after a lost reply, asks the user before it sends an appraisal again', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE|该任务已处理/)
  await openAs(page, 'judge', 'judge')
  await fillAppraisal(page, '同意')
  // With `'lost'`, the platform handles the request and only the reply goes missing. That is why
  // the repeated submission at the end is told that the task has already been handled.
  platform.trouble('saveCommentRecord', 'lost')
  await press(page, '提交')
  await press(page, '我知道了')
  await press(page, '提交')
  await sees(page, '上次提交的内容可能已经保存，这次仍要提交吗？')
  await press(page, '确定')
  await sees(page, '提交失败：该任务已处理（上次提交可能已经成功，请核对）')
})

it('if the reply to setting a star (有贷款意向) is lost, does not remove the star on the next tap', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE|暂时无法连接/)
  await signIn(page, '农信社初审', `${staffPages}/review/taskpool`)
  // Remembers the card by its name. A locator for "the first card without a star" would be
  // evaluated again on each use, and would move on to another card once this star is set.
  const name = (await top(page).locator('.card', { has: page.getByRole('button', { pressed: false }) }).first().getByRole('heading').textContent())!.trim()
  const own = cardOf(page, name).getByRole('button', { name: '有贷款意向' })
  const isMarked = () => own.getAttribute('aria-pressed')
  platform.trouble('addXyItemBank', 'lost')
  // Breaks the lookup as well, so that the app cannot settle at once whether the star was stored.
  platform.trouble('findWishItem', 14, 2)
  await own.click()
  await press(page, '我知道了')
  await expect.poll(isMarked).toBe('true')
  await own.click()
  await sees(page, '上次操作已经成功')
  // The star is already set here, so an immediate check would prove nothing. The wait gives a
  // wrongly sent removal time to show.
  await elapse(page, 1000)
  expect(await isMarked()).toBe('true')
  await own.click()
  await expect.poll(isMarked).toBe('false')
})

it('opens the applicant\'s forms from a review, and keeps the reviewer\'s input meanwhile', async ({ page }) => {
  const item = await openAs(page, '农信社初审', 'bankFirst')
  await tapRow(page, '基础信息')
  await sees(page, '种养收入', item.subjectName)
  await press(page, '返回')
  const body = top(page).locator('.page-body')
  // Without scrolling down first, the position would be 0 anyway and the check below could not
  // fail.
  await body.evaluate(body => body.scrollTo(0, body.scrollHeight))
  await press(page, '去审核')
  // The form must open at its first question, not at the scroll position of the previous tab.
  await expect.poll(() => body.evaluate(({ scrollTop }) => scrollTop)).toBe(0)
  await answerAll(page, { ...admitted, 风险是否可控: '是' })
  await attach(page, '征信报告')
  // In this order, to check that the first choice of a result keeps the comment.
  await fill(page, { 审核意见: '已补反担保' })
  await answerAll(page, { 审核结果: '同意' })

  // Leaves the half-finished review for one of the applicant's forms and saves that form. The
  // later `submit` succeeds only if the answers, the comment and the picture have survived the
  // detour.
  await press(page, '基础信息', 'tab')
  await tapRow(page, '反担保信息')
  await press(page, '提交')
  await sees(page, '提交成功', '去审核', '18万元')
  await press(page, '去审核')
  await submit(page)
  expect(sent('allAudit')).toMatchObject({
    audit: { itemId: item.itemId, riskControl: true, auditComment: '已补反担保' },
    files: { listList: [{ fileCategory: loanFile.creditReport.category }] },
  })
  // `toMatchObject` compares the length of arrays too, so the recheck must be the only open task.
  expect(openTasksOf(item)).toMatchObject([{ key: taskKey.bankRecheck }])
})

it('does not mix up the application under review with the reviewer\'s own application', async ({ page }) => {
  const own = seeded('sentBack').item
  // Makes the reviewer an applicant as well, so that one account now has an application of its own
  // and one to review.
  own.userId = { value: accountOf('农信社初审').userId }
  const item = await openAs(page, '农信社初审', 'bankFirst')
  await tapRow(page, '反担保信息')
  await press(page, '提交')
  await sees(page, '提交成功')
  await tapRow(page, '反担保信息')
  await sees(page, '姓名')
  // The reload discards what the app held in memory, so the form has to work out again whose data
  // it is editing.
  await page.reload()
  // The form sends nothing if the user has not edited it.
  await field(page, '工作单位').first().fill('县农机站')
  await press(page, '提交')
  await sees(page, '提交成功')
  expect(platform.lastRequest(xyloanExtraService, 'saveSubjectCounterGuaranteeList')!.listList[0]!.subjectId).toEqual(subjectOf(item).subjectId)

  // Now the opposite direction: the review is opened first, and the reviewer's own form must still
  // save to `own`.
  await page.goto(`/#${taskList}`)
  await openTask(page, item.subjectName)
  await sees(page, '申请资料')
  await page.goto(`/#${staffPages}/application/application?status=编辑`)
  await fill(page, { 还款来源: '蔬菜销售收入' })
  await press(page, '提交')
  await sees(page, '提额锦囊')
  expect(platform.lastRequest(xyloanExtraService, 'saveItemBaseInfo')).toMatchObject({ xyItem: { itemId: own.itemId }, xySubject: { subjectName: own.subjectName } })
})

// `emptied` removes the record that the task's page depends on. It is a function because the page
// must first open with the normal reply, to show that the form does appear then.
it.for<[stage: Stage, account: string, emptied: () => void]>([
  ['bankFirst', '农信社初审', () => platform.answer(xyloanExtraService, { getAddCredit: () => ({}) })],
  ['check', 'guaranteeCheck', () => platform.answer(xyloanActivitiService, { getCheckItemInfo: () => ({}) })],
  ['loan', '农信社放款', () => platform.answer(xyloanExtraService, { findXyItemLoanFileById: () => ({}) })],
])('shows no form for the task "%s" after a reload or if its record is empty', async ([stage, account, emptied], { page }) => {
  async function hasNoForm() {
    await sees(page, '未找到相关记录')
    expect(await top(page).getByRole('button', { name: /提交|去审核/ }).count()).toBe(0)
  }
  const { subjectName } = await openAs(page, account, stage)
  await top(page).getByRole('button', { name: /提交|去审核/ }).waitFor()
  await page.reload()
  await hasNoForm()

  emptied()
  await press(page, '返回')
  await openTask(page, subjectName)
  await hasNoForm()
})

it('does not show one applicant\'s data in another applicant\'s task', async ({ page }) => {
  await openAs(page, 'accountant', 'discuss')
  await sees(page, '最终审批人')
  const { taskId } = openTasksOf(seeded('infoAudit').item)[0]!
  // Only the part after `#` changes, so the browser does not reload the app, and the data of the
  // first applicant may still be in memory.
  await page.goto(`/#${staffPages}/review/review?taskType=${taskKey.infoAudit}&taskId=${taskId}`)
  await sees(page, '未找到相关记录')
})

it('shows the newer of two initial reviews (银行初审) as the bank\'s report although the service lists it first, and lists the application in the review history even if the application loads late', async ({ page }) => {
  const first = (otherCondition: string, seconds: number) => ({ results: { auditType: 'userTask_bankFirst', auditResult: 'agree', auditUsername: '李四', otherCondition, auditDate: { seconds } } })
  const refusal = { results: { auditType: 'userTask_bankApproval', auditResult: 'refuse', bankLifeStartDate: { seconds: 0 }, bankLoanRate: { value: '' } } }
  // The list holds a newer review, a refusal without name or date, an older review and an empty
  // entry.
  platform.answer(xyloanExtraService, { findXyItemAuditList: () => ({ listList: [first('新报告', Date.now()), refusal, first('旧报告', Date.now() - 86_400_000), {}] }) })
  let release!: () => void
  const released = new Promise<void>(resolve => release = resolve)
  // Holds back the application until `release()` is called. The route must be in place before the
  // task is opened, or the request would already be through.
  await page.route('**/getAddCredit', route => released.then(() => route.continue()))

  await openAs(page, '农信社审批', 'bankApproval')
  await press(page, '历史审批意见', 'tab')
  await sees(page, '银行初审（李四）')
  release()
  await sees(page, '客户申请贷款')
  // The headings keep the order of the list, the empty entry adds none, and the application comes
  // last although it arrived late.
  expect(await top(page).locator('.timeline h3').allInnerTexts()).toEqual(['银行初审（李四）', '银行审批（）', '银行初审（李四）', `客户申请贷款（${seeded('bankApproval').item.subjectName}）`])
  // A date of 0 would be formatted as a day in 1970.
  expect(await top(page).locator('.timeline').textContent()).not.toContain('1970')
  await press(page, '银行审查报告', 'tab')
  await sees(page, '新报告')
})

it('sends the selected appraisers in the order of the list, not in the order of the taps', async ({ page }) => {
  const [one, three] = ['贷款：评议员（一）', '贷款：评议员（三）'].map(accountOf)
  await openAs(page, 'accountant', 'discuss')
  await press(page, '发起评议')
  await sees(page, /请输入评议主题$/, '请选择参加评议人员', '请选择最终审批人')
  await fill(page, { 主题: '养殖项目评议' })
  // Taps the third appraiser before the first; the request must name the first one first.
  await top(page).getByRole('checkbox').nth(2).click()
  await top(page).getByRole('checkbox').first().click()
  await press(page, accountOf('villageApproval').realName, 'radio')
  await submit(page, '发起评议')
  expect(sent('launchComment')!.commentUserIdList).toEqual([{ value: one!.userId }, { value: three!.userId }])
})

it('sends the guarantee rate when staff confirm a premium, and all amounts when they confirm a repayment', async ({ page }) => {
  const item = await openAs(page, 'guaranteeCheck', 'check')
  const { taskId } = openTasksOf(item)[0]!
  await page.goto(`/#${staffPages}/review/repayment?taskId=${taskId}`)
  await fill(page, { 应还本金: '50000', 应还利息: '2175', 审核意见: '按期归还' })
  platform.answer(xyloanActivitiService, { doCheckPay: () => ({}) })
  // Repayment and premium are both sent with `doCheckPay`, and `sent` knows only the latest
  // request. Each one must therefore be checked before the next is submitted.
  await press(page, '提交')
  await sees(page, '提交成功', '实缴保费')
  // The interest is expected as the first line of the comment, above the text that the user typed.
  expect(sent('doCheckPay')!.pay).toMatchObject({ loanAmount: { value: '50000' }, checkComment: '应还利息2175元\n按期归还' })

  await fill(page, { 实缴保费: '1980', 多交金额: '0' })
  await giveVerdict(page)
  await submit(page)
  expect(sent('doCheckPay')!.pay).toMatchObject({ checkAmount: { value: '1980' }, loanRate: item.assureRate })
})

it('shows the form for a confirmation letter only after the drawdown is loaded, and does not send a picture that the user has removed', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|暂时无法连接|Failed to load resource/)
  platform.trouble('getConfirmInfo', 14)
  const item = await openAs(page, 'guaranteeCheck', 'confirm')
  await sees(page, '加载失败')
  // The absence of the button is checked only after the error message is visible, since `count()`
  // does not wait for loading to end.
  expect(await text(page, '提交').count()).toBe(0)
  await press(page, '加载失败，点击重试')
  // In plain floating-point arithmetic, 0.57 * 10000 gives 5699.999999999999. The expected '5700'
  // thus also checks that the conversion to yuan is exact.
  await fill(page, { 确认放款金额: '0.57' })
  await attach(page, '委托担保合同')
  await attach(page, '反担保合同')
  await detach(page, '委托担保合同')
  platform.trouble('issuedConfirmation', 'lost')
  await submit(page)
  expect(sent('issuedConfirmation')).toMatchObject({ loanId: loansOf(item)[0]!.loanId, loanConfirmAmount: { value: '5700' }, files: { listList: [{ fileCategory: loanFile.counterGuarantee.category, fileId: { value: '' } }] } })
})

it('shows the stored contract of a failed payout, and does not send the contract again', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|Failed to load resource/)
  // Makes the payout fail once before the page opens, so that the task comes back with a contract
  // already stored.
  decide(seeded('loan').item, 'reject')
  const item = await openAs(page, '农信社放款', 'loan')
  await picturesOf(page, '保证合同').waitFor()
  expect(await picturesOf(page, '借款合同').count()).toBe(0)
  await fillDisbursement(page, '3')
  platform.trouble('doBankLoan', 'lost')
  await submit(page)
  // The empty list must match exactly, so sending the stored contract again would fail here. The 3
  // that was typed becomes 30000 yuan.
  expect(sent('doBankLoan')).toMatchObject({ loan: { itemId: item.itemId, loanAmount: { value: '30000' }, loanOpState: '00' }, files: { listList: [] } })
  expect(loansOf(item)[0]!.loanPeriod).toBe(12)
})

it('sends the stored documents, without their ids, along with the bank\'s verdict on the release of a guarantee', async ({ page }) => {
  await openAs(page, '农信社放款', 'bankUpload')
  await press(page, '提交')
  await sees(page, '请选择审核结果')
  await giveVerdict(page, '否决')
  await submit(page, '提交', '已办事项')
  // 否决 is sent as `reject` here, but as `refuse` in `allAudit`. The empty `fileId` shows that the
  // document goes out without the id it is stored under.
  expect(sent('bankStartRemove')).toMatchObject({ audit: { result: 'reject' }, files: { listList: [{ fileId: { value: '' }, fileCategory: loanFile.settlement.category }] } })
})

it('does not send a verdict when a slow double tap on "去审核" hits "提交", which takes its place', async ({ page }) => {
  await page.clock.install()
  await signIn(page, 'accountant', taskList)
  await openTask(page, seeded('infoAudit').item.subjectName)
  await press(page, '去审核')
  await giveVerdict(page)
  // The verdict is already complete when the tab is left, so a tap that reached 提交 would really
  // send it.
  await press(page, '基础信息', 'tab')
  const button = top(page).getByRole('button', { name: '去审核' })
  // A trial click waits until the button can be clicked, but does not click it. This has to come
  // before the clock stops.
  await button.click({ trial: true })
  await stopClock(page)
  const { x, y } = (await button.boundingBox())!
  await page.mouse.click(x + 5, y + 5)
  await top(page).getByRole('button', { name: '提交' }).waitFor()
  await page.clock.runFor(400)
  // Clicks by coordinates, because a locator would follow the button instead of hitting whatever
  // is now in its place.
  await page.mouse.click(x + 5, y + 5)
  await page.clock.resume()
  // Gives a wrongly accepted tap time to send its request before the check.
  await elapse(page, 1000)
  expect(platform.lastRequest(xyloanActivitiService, 'accountantAudit')).toBeUndefined()
})
