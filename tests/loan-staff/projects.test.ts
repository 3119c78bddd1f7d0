/*
 * Checks what staff see and do with loan projects, from searching the list to releasing guarantees
 * and proving a repayment. Each test signs in under a role, opens a page by its address, and
 * checks the screen, the stored records or the last request that reached the simulated platform.
 * Failures are set up before the step that should meet them.
 */
import type { Stage } from '@platform/xyloan/seeds'
import type { Page } from 'playwright-core'
import { accountOf } from '@platform/users'
import { loansOf } from '@platform/xyloan/records'
import { seeded } from '@platform/xyloan/seeds'
import { xyloanActivitiService, xyloanExtraService, xyloanService } from '@proto/xyloan/service'
import { choose, expect, field, fill, it, platform, press, sees, signIn, text, top } from '../app'
import { tapRow } from '../loan/applicant'
import { answerAll, attach, cardOf, chooseDay, giveVerdict, released, staffPages, submit } from './staff'

const pageOfItem = (name: string, stage: Stage) => `${staffPages}/review/${name}?itemId=${seeded(stage).item.itemId!.value}`
const tabsOf = (page: Page) => top(page).locator('[role=tab]').allInnerTexts()

/**
 * The list grows as it is scrolled, so one jump to the bottom is not enough. Each poll scrolls to
 * the current bottom until the words appear exactly once.
 */
async function scrollTo(page: Page, words: string) {
  await expect.poll(async () => {
    await top(page).locator('.page-body').evaluate(body => body.scrollTo(0, body.scrollHeight))
    return text(page, words).count()
  }, { timeout: 20_000 }).toBe(1)
}

it('loads all pages of the project list, filters it, and hides the number of results after a failed query', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|暂时无法连接/)
  await signIn(page, 'guaranteeFirst', `${staffPages}/review/projectQuery`)
  await sees(page, '查询结果: 共28条', '6236.956759')
  await scrollTo(page, '没有更多了')
  // With 10 projects per page, the 28 arrive as 10 + 10 + 8. A missing or repeated page would
  // change this count.
  expect(await top(page).getByText('项目名称：').count()).toBe(28)

  await press(page, '筛选')
  await fill(page, { 最小: '5.57' })
  platform.trouble('findItemInfoDtoPage', 14)
  await press(page, '查询')
  await sees(page, '查询失败')
  // The old total must not stay on screen after a failed query. The filter stays open with its
  // input, so the next tap can repeat the query without typing.
  expect([await text(page, '查询结果').count(), await field(page, '最小').inputValue()]).toEqual([0, '5.57'])

  await press(page, '查询')
  await sees(page, '查询结果: 共4条')
  await field(page, '最小').waitFor({ state: 'hidden' })
  // The form takes units of 10,000 yuan and the service takes yuan: 5.57 × 10,000 = 55700. The
  // query starts at page 1 again, although scrolling had loaded later pages.
  expect(platform.lastRequest(xyloanExtraService, 'findItemInfoDtoPage')).toMatchObject({ curPage: 1, pageSize: 10, loanAmountMin: { value: '55700' }, loanAmountMax: { value: '' } })

  await press(page, '筛选')
  await press(page, '取消')
  await sees(page, '查询结果: 共28条', '6236.956759')

  await press(page, '筛选')
  await fill(page, { 项目名称: '古丽努尔 • 阿卜杜' })
  await press(page, '查询')
  await sees(page, '查询结果: 共1条')

  platform.answer(xyloanExtraService, { findItemInfoDtoPage: () => ({ totalDto: { recordCount: 0 } }) })
  await press(page, '筛选')
  await fill(page, { 最小: '300' })
  await press(page, '查询')
  await sees(page, '查询结果: 共0条', /^0\s*万元$/)
})

it('shows the data of a project in several tabs', async ({ page }) => {
  await signIn(page, 'guaranteeFirst', pageOfItem('projectDtl', 'drawnTwice'))
  await sees(page, '放款结束', '农信社', '60万元')
  await press(page, '支用信息', 'tab')
  await sees(page, '6,600.00元', '支用金额：3万元', '支用申请（柳湾村股份经济合作社）')
  await press(page, '客户资料', 'tab')
  await tapRow(page, '基础信息')
  await sees(page, '种养收入')
  await press(page, '返回')
  await press(page, '附件信息', 'tab')
  await tapRow(page, '确认函 2张')
  await expect.poll(() => top(page).locator('.loan-pictures img').count()).toBe(2)
})

it('shows village staff only two tabs of a project, and removes the tab for drawdowns (支用信息) if the project has none', async ({ page, phoneOf }) => {
  const village = await phoneOf('accountant', pageOfItem('projectDtl', 'drawnTwice'))
  await sees(village, '放款结束')
  // Hiding the tab is not enough: the drawdowns must not even be requested for village staff. This
  // has to be checked before the second half of the test, which does request them.
  expect([await tabsOf(village), platform.lastRequest(xyloanActivitiService, 'findDrawInfoById')]).toEqual([['项目信息', '历史审批意见'], undefined])

  let release!: () => void
  const answered = new Promise<void>(resolve => release = resolve)
  // Holds the request back until `release` is called, so the user is already on the tab when the
  // app learns that there are no drawdowns. A promise runs its executor at once, so `release` is
  // set by then.
  await page.route('**/findDrawInfoById', route => answered.then(() => route.continue()))
  await signIn(page, 'guaranteeFirst', pageOfItem('projectDtl', 'infoAudit'))
  await press(page, '支用信息', 'tab')
  release()
  await expect.poll(async () => (await tabsOf(page)).length).toBe(6)
  // Removing the open tab must not leave the page blank: another tab has to be selected and show a
  // card.
  await top(page).getByRole('tab', { selected: true }).waitFor()
  await top(page).locator('.card').filter({ visible: true }).first().waitFor()
})

it('lets the bank request the release of a guarantee, and lets the guarantee company release a guarantee without a request', async ({ page, phoneOf }) => {
  const { item } = seeded('drawnTwice')
  await signIn(page, '农信社初审', pageOfItem('iouList', 'drawnTwice'))
  await top(page).locator('.card', { hasText: '30万元' }).getByRole('button', { name: '发起解保' }).click()
  await sees(page, '300,000.00元')
  await press(page, '提交')
  // Without a picture, the first tap only brings up a question. The form is sent with 确定 in the
  // next step.
  await sees(page, '没有添加图片')
  await submit(page, '确定', '查询结果')

  const company = await phoneOf('guaranteeFirst', pageOfItem('iouList', 'drawnTwice'))
  // The loan with the bank's request is locked, so the next tap reaches the project's other loan.
  expect(await top(company).getByRole('button', { name: '解保中' }).isDisabled()).toBe(true)
  await press(company, '发起解保')
  await choose(company, '解保类型', '代偿解保')
  await answerAll(company, released)
  await chooseDay(company, '解保日期')
  await giveVerdict(company, '正常')
  await submit(company, '提交', '查询结果')
  expect(platform.lastRequest(xyloanActivitiService, 'removeAudit'))
    .toMatchObject({ protect: { itemId: item.itemId, protectType: '03', haveRemovePledge: true, haveRemoveMortgage: false }, audit: { taskId: '' } })
  expect(loansOf(item).map(loan => loan.haveRemoveRun)).toEqual(['00', '01'])
})

it('shows village staff no buttons for a drawdown, even if they also have another role', async ({ page }) => {
  accountOf('accountant').roles = ['accountant', 'guaranteeFirst']
  await signIn(page, 'accountant', pageOfItem('iouList', 'disbursed'))
  // Waits for the drawdown first, because a page that is still loading would have no buttons
  // either.
  await sees(page, '放款金额：')
  expect(await top(page).locator('.card button').count()).toBe(0)
})

it('lets the bank star two projects of the task pool in quick succession, and remove one of the stars', async ({ page, allowedErrors }) => {
  allowedErrors.push(/Failed to load resource|UNAVAILABLE/)
  const { item } = seeded('guaranteeApproval')
  const stars = top(page).getByRole('button', { name: '有贷款意向' })
  const marks = () => stars.evaluateAll(all => all.map(star => star.getAttribute('aria-pressed') === 'true' ? 1 : 0).join(''))
  await signIn(page, '农信社初审', `${staffPages}/review/taskpool`)
  await scrollTo(page, '没有更多了')
  expect(await marks()).toBe('0'.repeat(12))
  platform.trouble('addXyItemBank', 'lost')
  // The second tap does not wait for the first reply, which gets lost. Both stars must still end
  // up set, here the last two of twelve.
  await stars.nth(10).click()
  await cardOf(page, item.subjectName).getByRole('button', { name: '有贷款意向' }).click()
  await expect.poll(marks).toBe('000000000011')
  await stars.nth(10).click()
  await expect.poll(marks).toBe('000000000001')
  // Taking a star back uses another call, so the last request of this kind is still the one for
  // the second project.
  expect(platform.lastRequest(xyloanService, 'addXyItemBank')).toEqual({ wishId: { value: '' }, itemId: item.itemId, bankId: accountOf('农信社初审').organId })
})

it('lets the bank upload the proof of payment for an instalment', async ({ page }) => {
  await signIn(page, 'Harlu商银行放款', pageOfItem('iouList', 'disbursedByOtherBank'))
  await press(page, '上传还款证明')
  const loan = loansOf(seeded('disbursedByOtherBank').item)[0]!
  // These records hold milliseconds in `seconds`, so the value goes into `Date` without scaling.
  // The page must show the UTC day.
  await sees(page, /62610\.0+元/, new Date(loan.loanEndDate!.seconds).toISOString().slice(0, 10))
  await press(page, '上传证明')
  await attach(page, '还款证明')
  await submit(page, '提交', '查看')
  expect(loan.haveSettle).toBe('00')
})
