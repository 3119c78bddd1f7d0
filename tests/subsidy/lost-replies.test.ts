/*
 * Checks what the app tells the user when a request or its reply is lost, and that it neither
 * claims a success it cannot prove nor stores something twice. The tests first bring the page to
 * the point of sending, then set the failure for the next call, and finally compare the message or
 * the stored entries. Some also hold a call, so that the user can act while it is pending.
 */
import type { Page } from 'playwright-core'
import { allRecords } from '@platform/nbapp/records'
import { nbAppService } from '@proto/nbapp/service'
import { choose, expect, fill, hold, it, platform, press, sees, signIn, text } from '../app'
import { auditor, farmer, nb, ownRecord } from './parts'

/** Simulates a call that does not reach the service: the app gets only an HTTP error. */
const notArrived = { http: 502 }

/**
 * Returns right after the press without waiting for an outcome, so the caller can expect either
 * success or the message about a lost request.
 */
async function bindCard(page: Page, card: string) {
  await fill(page, { 卡号: card, 开户行: '青禾信用社' })
  await choose(page, '银行名称', '农信社')
  await press(page, '确认绑卡')
}

async function decide(page: Page, button: string) {
  await press(page, button)
  await press(page, '确定')
}

// A row has two actions on the same method: `act` succeeds on the other phone, and `actAgain` is
// lost on this one. The two card numbers share their first fifteen digits, so a loose comparison
// would take one for the other.
it.for([
  ['the rejection of a record was lost and a colleague has approved the record', auditor, (): string => `index/toDolist/module/subsidyDetail?current=0&detailId=${allRecords().find(({ state }) => state === '1')!.detailId}`, 'verifyBonus', (page: Page) => decide(page, '通过'), '已通过', (page: Page) => decide(page, '驳回')],
  ['the request for a bank card was lost and a card with a different last digit is bound', farmer, (): string => 'user/cartoonBinding', 'addYktCard', (page: Page) => bindCard(page, '6222021234567890'), '绑卡成功', (page: Page) => bindCard(page, '6222021234567891')],
] as const)('does not report success if %s', async ([, who, route, method, act, done, actAgain], { page, phoneOf, allowedErrors }) => {
  allowedErrors.push(/502|暂时无法连接/)
  const address = `${nb}/pages/${route()}`
  await signIn(page, who, address)
  // Both phones open the page before either acts, so this one still shows the situation from
  // before the other's success.
  const other = await phoneOf(who, address)
  await act(other)
  await sees(other, done)

  // Set after the other phone has finished, or that phone's request would be the one to get lost.
  platform.trouble(method, notArrived)
  await actAgain(page)
  await sees(page, '可能已经成功')
})

it('sends the rejection that the auditor has confirmed, even if they press "通过" (approve) before it is sent', async ({ page }) => {
  await signIn(page, auditor, `${nb}/pages/index/toDolist/toDolist`)
  await text(page, /采集核对工作/).first().click()
  await press(page, '修改')
  await sees(page, '修改补贴信息')
  // The app reads the record again before it sends a decision. Holding this read keeps the
  // confirmed rejection waiting while 通过 is pressed.
  const release = await hold(page, 'scheduleMessage')
  await page.goBack()
  await press(page, '驳回')
  await fill(page, { 请填写驳回原因: '面积不符' })
  await press(page, '确定')
  await page.goBack()
  await press(page, '通过')
  release()
  await sees(page, '已驳回')
  // Approval goes through the same method, so the status and the reason are checked to tell which
  // decision was sent.
  expect(platform.lastRequest(nbAppService, 'verifyBonus')).toMatchObject({ status: '1', message: '面积不符' })
})

it('after a lost request, does not report a record as submitted if the service does not return the record\'s state', async ({ page, allowedErrors }) => {
  allowedErrors.push(/502|暂时无法连接/)
  const { detailId } = ownRecord(farmer)
  // The record is found by its id but has no state, so the reply is no proof that the submission
  // arrived.
  platform.answer(nbAppService, { myBonusDetail: () => ({ resultsList: [{ detailId }] }) })
  await signIn(page, farmer, `${nb}/pages/cockpit/farmerDetails?farmerid=${detailId}&state=0&year=2020`)
  platform.trouble('reportBonus', notArrived)
  await press(page, '上报')
  await sees(page, '可能已经成功')
})

it('after a lost request, does not mistake older feedback with the same text for the new feedback, and blocks the buttons while sending', async ({ page, allowedErrors }) => {
  allowedErrors.push(/502|暂时无法连接/)
  async function send() {
    await press(page, '提交')
    await press(page, '确定')
  }
  // The fake clock has to be in place before the app starts its timers, so that the jump of 15 s
  // below affects them.
  await page.clock.install()
  await signIn(page, farmer, `${nb}/pages/index/Feedback/feedbBack`)
  await press(page, '我要反馈')
  await fill(page, { 意见描述: '希望有短信提醒' })
  // Keeps the first request pending, so that 取消 is pressed during sending and must be answered
  // with a request to wait.
  const release = await hold(page, 'addArticle')
  await send()
  await press(page, '取消')
  await sees(page, '正在提交，请稍候')
  release()
  await sees(page, '我要反馈', '希望有短信提醒')

  // Restart the app and send the same text again, but lose the request. The first feedback must not make the app report success.
  await page.reload()
  await press(page, '我要反馈')
  await fill(page, { 意见描述: '希望有短信提醒' })
  platform.trouble('addArticle', notArrived)
  await send()
  await sees(page, '可能已经成功')
  await press(page, '我知道了')
  // The failure applied to the previous request. This one can arrive, but the app must first ask,
  // because the earlier attempt may have been stored.
  await send()
  await sees(page, '上次提交的内容可能已经保存，这次仍要提交吗？')
  // The app must still send the feedback if the user takes 15 s to confirm.
  await page.clock.fastForward(15_000)
  await press(page, '确定')
  await sees(page, '我要反馈')
  // Expects the first feedback and the last one. The lost request in between did not reach the
  // service and adds nothing.
  await expect.poll(() => text(page, '希望有短信提醒').count()).toBe(2)
})

it('stores a question only once although the user goes back and enters it again after a lost reply', async ({ page, allowedErrors }) => {
  allowedErrors.push(/504|Failed to load resource|网络|暂时无法连接/)
  async function ask() {
    await press(page, '我要咨询')
    await fill(page, { 问题描述: '补贴何时到账' })
    await press(page, '提交')
    await press(page, '确定')
  }
  await signIn(page, farmer, `${nb}/pages/index/problems/comProblem`)
  // Unlike `notArrived`, this loses the reply and not the request: the question is stored, but the
  // app does not learn of it.
  platform.trouble('addArticle', 'lost')
  const release = await hold(page, 'addArticle')
  // Listens before the question is sent. The block below is then added once the request is on its
  // way and before its reply is released.
  const sent = page.waitForRequest('**/addArticle')
  await ask()
  await sent
  // After the lost reply, the app checks whether the question was stored. Let this check fail until the error message is shown.
  await page.route('**/getHistoryRequest', route => route.abort())
  release()
  await sees(page, '可能已经成功')
  // The check must work again before the second attempt, so that the app can find the stored
  // question and report success without adding another.
  await page.unroute('**/getHistoryRequest')
  await press(page, '我知道了')
  await page.goBack()
  await ask()
  await sees(page, '提交成功')
  await press(page, '历史咨询')
  await sees(page, '补贴何时到账')
  expect(await text(page, '补贴何时到账').count()).toBe(1)
})
