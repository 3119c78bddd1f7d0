/*
 * Checks that a loan write is neither repeated nor wrongly taken as stored when its reply is late,
 * lost or replaced by an error. The tests sign in with a phone that has prepared records, disturb
 * one service method and then submit a form in the app. The outcome is read from the platform's
 * records, from the messages on the page, or from both. Some tests change a record between filling
 * in and sending, so that the app meets data it did not cause. The disturbance has to be set
 * before the button that sends the form is pressed.
 */
import type { Page } from 'playwright-core'
import { drawdownState, itemState, loanFile, taskKey } from '@codes/xyloan'
import { accountOf } from '@platform/users'
import { itemsOf } from '@platform/xyloan/access'
import { filesOf } from '@platform/xyloan/files'
import { call, decide, holderOf } from '@platform/xyloan/play'
import { instalments, itemFiles, items, loansOf, openTasksOf, plans, subjectOf } from '@platform/xyloan/records'
import { counterGuarantees } from '@platform/xyloan/sections'
import { seeded } from '@platform/xyloan/seeds'
import { xyloanActivitiService, xyloanExtraService } from '@proto/xyloan/service'
import { expect, field, fill, givePicture, hold, it, loseConnection, platform, press, sees, signIn, top } from '../app'
import { actOnDrawdown, apply, fillApplication, fillCollateral, fillPremium, loanPages, openCreditLine, payPremium, repayEarly, sendDrawdown, sendRepayment, startApplication, tapRow } from './applicant'

it('stores an early repayment only once although the reply is lost, and also stores a later one with the same amounts', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  const { item, phone } = seeded('disbursed')
  // An instalment is linked to its loan only through the plan: item, first loan, plan of that
  // loan, then `refundId`.
  const { refundId } = plans.where({ loanId: loansOf(item)[0]!.loanId }).all[0]!
  // Built once but read in both rounds: `all` must give 1 row and then 2, so it has to look at the
  // records at each access.
  const early = instalments.where({ refundId, refundType: '提前还款' })
  await signIn(page, phone)
  // Both rounds enter the same amounts. If the app recognised a stored repayment by its amounts
  // alone, it would take the row of round 1 for that of round 2, and the count would stay at 1.
  for (const count of [1, 2]) {
    platform.trouble('savePrepayment', 'lost')
    await repayEarly(page, { capital: '1000.0', interest: '10' })
    expect(early.all).toHaveLength(count)
  }
})

// The first text only completes the test title. The others give the prepared stage, the method
// whose reply is lost, and the kind of file whose category the stored picture must have.
it.for([
  ['the proof of an instalment', 'disbursed', 'uploadRefundProve', loanFile.repayment],
  ['the release of a guarantee', 'repaid', 'userStartRemove', loanFile.settlement],
] as const)('recognises by the uploaded picture that %s was stored although the reply was lost', async ([, stage, method, { category }], { page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  const { item: { itemId }, phone } = seeded(stage)
  const pictures = itemFiles.where({ itemId, fileCategory: category })
  // The stage may already contain pictures of this category, so the test compares with this count
  // instead of expecting exactly one.
  const before = pictures.all.length
  await signIn(page, phone)
  await actOnDrawdown(page, method === 'userStartRemove' ? '发起解保' : '上传还款证明')
  // Only the proof belongs to a single instalment, so two more taps lead from the plan to the
  // upload form of the first one.
  if (method === 'uploadRefundProve') {
    await press(page, '自动还款')
    await top(page).getByRole('button', { name: '上传证明' }).first().click()
  }
  await givePicture(page)
  // The button for viewing the picture appears once the picture has been added. Submitting earlier
  // would send a form without it.
  await top(page).getByRole('button', { name: '查看图片' }).waitFor()
  platform.trouble(method, 'lost')
  await press(page, '提交')
  await sees(page, '提交成功')
  // One more picture means that the write arrived and that the app did not send it again. A
  // repeated write would give `before + 2`.
  expect(pictures.all).toHaveLength(before + 1)
})

it('lets the borrower request the release of a guarantee again if the reply was lost and the bank then refused the release', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE|50[34]/)
  const { item, phone } = seeded('repaid')
  // Stops after pressing the submit button, because the two calls end differently: the first in a
  // notice about the lost reply, the second in a question to the user.
  async function request() {
    await actOnDrawdown(page, '发起解保')
    await givePicture(page)
    await top(page).getByRole('button', { name: '查看图片' }).waitFor()
    await press(page, '提交')
  }
  await signIn(page, phone)
  // The returned function restores the connection. It is called only after the notice is closed,
  // so the app cannot learn the outcome earlier.
  const reconnect = loseConnection('userStartRemove')
  await request()
  await press(page, '我知道了')
  reconnect()
  // An open task exists here only because the first request was stored despite the lost reply. The
  // bank's refusal below needs its id.
  const task = openTasksOf(item)[0]!
  call(holderOf(task), xyloanActivitiService, 'bankStartRemove', { audit: { taskId: task.taskId, result: 'reject' }, files: filesOf(task.protectId) })
  await request()
  // The app still remembers the unanswered request, but the refusal has made a new one legitimate.
  // It therefore leaves the decision to the user.
  await sees(page, '上次提交的内容已经保存，这次仍要提交吗？')
  await press(page, '确定')
  await sees(page, '提交成功', '解保中')
  // Comparing with an array also fixes its length: exactly one task may be open, and it is the
  // bank's next step after the second request.
  expect(openTasksOf(item)).toMatchObject([{ key: taskKey.bankUpload }])
})

/**
 * One case of the test below: `as` signs in and opens `route`, `fill` completes the form, and
 * pressing `send` calls `method`, which fails.
 */
interface Write {
  as: string
  route: string
  fill: (page: Page) => Promise<unknown>
  send: string
  method: string
  /** Changes the stored record before the form is sent, as if somebody else had edited the record. */
  meanwhile: () => void
}

/**
 * Read once when the file is loaded and shared by several tests. Two of them expect exactly one
 * requested drawdown in total, so the records must start afresh for each test.
 */
const credit = seeded('disbursed')
const premium = seeded('pay')

it.for<[string, Write]>([
  ['a premium that is already being processed', {
    as: premium.phone,
    route: `${loanPages}/myloan/pay`,
    fill: fillPremium,
    send: '确认并提交',
    method: 'doPay',
    // The premium now looks reported, just as after a successful payment, although this form has
    // not been sent yet.
    meanwhile: () => items.get(premium.item.itemId).itemState = itemState.premiumReported,
  }],
  ['a smaller balance of the credit line', {
    as: credit.phone,
    route: `${loanPages}/myloan/loanRecord`,
    // The name of a method is not in scope inside its own body, so `fill` below is the imported
    // helper and not a recursive call.
    async fill(page) {
      await press(page, '再次支用')
      await fill(page, { 使用金额: '20000' })
    },
    send: '确认',
    method: 'startDrawOn',
    // The credit starts at 100000, so a stored drawdown of 20000 would leave 80000. The balance of
    // 50000 is also lower than before, but it comes from somewhere else.
    meanwhile: () => items.get(credit.item.itemId).usableAmount = { value: '50000' },
  }],
])('if a write gets no reply, does not take %s as proof that it was stored', async ([, { as, route, fill, send, method, meanwhile }], { page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE/)
  await signIn(page, as, route)
  // Here `fill` is the function of the current case, which hides the imported helper of the same
  // name.
  await fill(page)
  // Has to run after the form is filled in and before it is sent, so that the app compares with a
  // record that changed in between.
  meanwhile()
  platform.trouble(method, 14)
  await press(page, send)
  await sees(page, '本次操作可能已经成功')
})

it('stores a drawdown only once although the user closes the dialog before the reply and taps "再次支用" again', async ({ page }) => {
  await signIn(page, credit.phone)
  await openCreditLine(page)
  await press(page, '再次支用')
  await fill(page, { 使用金额: '20000' })
  // Holds back the reply until `release` is called, which keeps the write pending while the user
  // goes back and taps again.
  const release = await hold(page, 'startDrawOn')
  await press(page, '确认')
  await page.goBack()
  await sees(page, '正在提交，请稍候')
  await field(page, '使用金额').waitFor({ state: 'hidden' })
  // The button shows its loading state, and Playwright would wait until it can be clicked. `force`
  // skips that check and taps all the same.
  await top(page).getByRole('contentinfo').locator('.van-button--loading').click({ force: true })
  release()
  // 100000 less one drawdown of 20000 leaves 80000. A second one would show 60000. The pattern
  // also accepts "80000.0".
  await sees(page, '提交成功', /80000(\.0+)?元/)
  // The tap on the loading button must not have opened a new dialog.
  expect(await field(page, '使用金额').count()).toBe(0)
  expect(loansOf(credit.item).filter(loan => loan.loanOpState === drawdownState.applied)).toHaveLength(1)
})

it.for([
  ['a drawdown', 'startDrawOn', 'getApplyProgress', page => sendDrawdown(page, '10000'), () => loansOf(credit.item).filter(loan => loan.loanOpState === drawdownState.applied)],
  ['an early repayment', 'savePrepayment', 'findXyItemRefundHistoryFileListById', page => sendRepayment(page, { capital: '1000', interest: '10' }), () => instalments.where({ refundType: '提前还款' }).all],
] satisfies [string, string, string, (page: Page) => Promise<void>, () => unknown[]][])('stores %s only once although the user leaves before the reply and enters it again', async ([, method, listMethod, send, booked], { page }) => {
  // The clock has to be replaced before the app starts, so that the app's timers follow the jump
  // below.
  await page.clock.install()
  await signIn(page, credit.phone)
  const before = booked().length
  // The function that would release the reply is dropped, so the first attempt stays unanswered.
  await hold(page, method)
  // Both waits start before the form is sent and are awaited afterwards. If they started later,
  // they could miss a fast request.
  const isSent = page.waitForRequest(`**/${method}`)
  // Also wait for the list of existing records, which the app requests just before: this request would time out when the clock jumps.
  const isListed = page.waitForResponse(`**/${listMethod}`).then(response => response.finished())
  await send(page)
  await Promise.all([isSent, isListed])
  // After 10 s the write lock has expired, so the user can send the form again.
  await page.clock.fastForward(11_000)
  await send(page)
  await sees(page, '提交成功')
  // Two attempts with the same amounts, but one new record: the second must be recognised as the
  // first one entered again.
  expect(booked()).toHaveLength(before + 1)
})

it('does not take a premium that was sent back for the new payment, whose request was lost', async ({ page, allowedErrors }) => {
  allowedErrors.push(/504|暂时无法连接/)
  const { item, phone } = seeded('pay')
  await signIn(page, phone)
  await payPremium(page)
  // Leaves a refused premium on the record. The app must not mistake it for the second payment,
  // which fails below.
  decide(item, 'reject')
  await openCreditLine(page)
  await press(page, '缴纳保费')
  await fillPremium(page)
  platform.trouble('doPay', { http: 504 })
  await press(page, '确认并提交')
  await sees(page, '可能已经成功')
})

it('after a lost reply and a restart of the app, asks the user before it sends another drawdown', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|50[34]/)
  await signIn(page, credit.phone)
  const reconnect = loseConnection('startDrawOn')
  await sendDrawdown(page, '10000')
  await sees(page, '可能已经成功')
  reconnect()
  // The reload discards everything the page holds in memory, so the app must have kept the note
  // about the unanswered drawdown elsewhere.
  await page.reload()
  // The amount differs on purpose: the question has to appear even if the new drawdown is not a
  // copy of the old one.
  await sendDrawdown(page, '20000')
  await sees(page, '上次提交的内容已经保存，这次仍要提交吗？')
  // The single record is the drawdown of 10000. While the question is open, nothing else may be
  // sent.
  expect(loansOf(credit.item).filter(loan => loan.loanOpState === drawdownState.applied)).toHaveLength(1)
})

it('does not overwrite an application that the user has saved on another phone', async ({ page, phoneOf, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE/)
  await signIn(page, 'test4')
  await startApplication(page)
  await fillApplication(page, { amount: '10' })
  await press(page, '我已阅读并同意', 'checkbox')
  // The same user applies on a second phone after the first form is complete, so the first phone
  // now holds outdated data.
  await apply(await phoneOf('test4'), { amount: '20' })

  platform.trouble('saveItemBaseInfo', 14)
  await press(page, '提交')
  await sees(page, '本次操作可能已经成功')
  await press(page, '我知道了')
  await sees(page, '您有一份尚未提交或被驳回的申请')
  // The form takes the amount in units of 10000, so 20 is stored as 200000. The 10 from the first
  // phone must neither replace it nor create a second application.
  expect(itemsOf(accountOf('test4'))).toMatchObject([{ applyAmount: { value: '200000' } }])
})

it('after a lost reply and a restart of the app, shows the counter-guarantee that has been stored, so that the user does not enter it again', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|50[34]/)
  await signIn(page, seeded('draft').phone, `${loanPages}/application/addCredit`)
  await tapRow(page, '反担保信息')
  await press(page, '新增抵押物')
  await fillCollateral(page)
  const reconnect = loseConnection('saveSubjectCounterGuaranteeList')
  await press(page, '提交')
  await sees(page, '可能已经成功')
  reconnect()
  await page.reload()
  // The stored entry must come back after the reload, before anything is submitted again.
  await top(page).getByRole('region', { name: '抵押物1' }).waitFor()
  await press(page, '提交')
  await sees(page, '提额锦囊')
  expect(counterGuarantees.where({ subjectId: subjectOf(seeded('draft').item).subjectId }).all).toHaveLength(1)
})

it('does not overwrite counter-guarantees that somebody else edits or adds while the user fills in the form', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE/)
  const { item, phone } = seeded('sentBack')
  const { subjectId } = subjectOf(item)
  const stored = counterGuarantees.where({ subjectId })
  await signIn(page, phone, `${loanPages}/application/counterGuarantee?status=编辑`)
  await press(page, '新增抵押物')
  await fillCollateral(page, 2)

  // Changes the stored row directly, as another editor would, while the open form still has the
  // old workplace.
  stored.all[0]!.counterWorkplace = '镇卫生院'
  // The copy leaves out `counterId`, so that the row added below is a new entry and not the second
  // one again.
  const { counterId, ...collateral } = stored.all[1]!
  // Four entries are expected: the edited one, the untouched one, the colleague's and the one from
  // the form.
  const names = ['镇卫生院', collateral.counterName, '同事', '杨怡'].sort()
  // Identifies an entry by its workplace, or by its name if the workplace is empty. Sorting makes
  // the comparison independent of the order.
  const namesIn = (list: { counterWorkplace: string, counterName: string }[]) => list.map(one => one.counterWorkplace || one.counterName).sort()
  counterGuarantees.add({ ...collateral, counterName: '同事' })
  platform.trouble('saveSubjectCounterGuaranteeList', 14)
  await press(page, '提交')
  await sees(page, '本次操作可能已经成功')
  await press(page, '我知道了')
  // A third entry shows that the form has taken in the colleague's addition. Submitting before
  // that could send the old list.
  await top(page).getByRole('region', { name: '抵押物3' }).waitFor()
  await press(page, '提交')
  await sees(page, '提额锦囊')
  // Some services delete the counter-guarantees that are missing in the request.
  expect(namesIn(platform.lastRequest(xyloanExtraService, 'saveSubjectCounterGuaranteeList')!.listList)).toEqual(names)
  expect(namesIn(stored.all)).toEqual(names)
})
