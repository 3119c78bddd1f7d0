/*
 * Tests forms whose reply arrives late or never: what the user types next must survive, nothing
 * may be lost or sent twice unasked, and an error must name its page. The tests delay or drop the
 * reply with `hold`, `platform.trouble` or `loseConnection` before they send a form. Then they
 * leave the form and watch what happens to the next one or on the next page.
 */
import type { Page } from 'playwright-core'
import { notices, receipts } from '@platform/message/notices'
import { accountOf } from '@platform/users'
import { groups as storedGroups } from '@platform/zara/person-groups'
import { expect, hold, it, loseConnection, platform, press, sees, signIn, withinReach } from '../app'

const manage = '/pages/government/villageManage'

function receivedNotice() {
  // Goes through the receipts, so the notice is one that test4 has received.
  const { messageId } = receipts.all.find(({ userId }) => userId === accountOf('test4').userId)!
  return `${manage}/noticeGid/collectNoticedetail/collectNoticedetail?id=${notices.get(messageId).messageId!.value}`
}
const groups = () => `${manage}/personManage/groupMange/groupMange`
const openReply = (page: Page) => press(page, '回复')

async function openGroup(page: Page) {
  await press(page, '更多')
  await page.getByRole('menuitem', { name: '新增群组' }).click()
}

it.for([
  ['group', 'test3', groups, openGroup, '群组名称', '确认', 'addCountryPersonGroup', '添加成功'],
  ['answer to a notice', 'test4', receivedNotice, openReply, '请输入您的意见！', '提 交', 'addWorkMsgAnswer', '回复成功'],
] as const)('keeps the text typed for a second %s when the reply to the first one arrives', async ([, as, route, open, placeholder, send, method, done], { page }) => {
  await signIn(page, as, '/pages/user/user')
  // `route` is a function, so the platform's data is read while the test runs and not when the
  // table is built.
  await page.goto(`/#${route()}`)
  const words = page.getByPlaceholder(placeholder).and(page.locator(withinReach))
  await open(page)
  await words.fill('护校队')
  const release = await hold(page, method)
  await press(page, send)
  await sees(page, '请稍候')
  await page.evaluate(() => history.back())
  // The first form must be gone, or the second text could be typed into it.
  await words.waitFor({ state: 'hidden' })
  await open(page)
  await words.fill('护林队')
  release()
  await sees(page, done)
  // The success message shows that the late reply has been handled, so the text is compared after
  // it and not before.
  expect(await words.inputValue()).toBe('护林队')
})

it('stores two groups, even if the user adds the second one before the reply to the first', async ({ page }) => {
  await page.clock.install()
  // The store may already hold groups; those from this index on were added by the test.
  const before = storedGroups.all.length
  await signIn(page, 'test3', groups())
  const name = page.getByPlaceholder('群组名称').and(page.locator(withinReach))
  const added = () => storedGroups.all.slice(before).map(({ groupName }) => groupName)
  async function add(groupName: string) {
    await openGroup(page)
    await name.fill(groupName)
    await press(page, '确认')
    // Asks the platform's store and not the page, because the group is stored while its reply is
    // still held.
    await expect.poll(added).toContain(groupName)
  }
  const release = await hold(page, 'addCountryPersonGroup')
  await add('护校队')
  // Passes the limit of 10 s without a real wait, which works only because the clock was installed
  // before the page loaded.
  await page.clock.fastForward(11_000)
  // After 10 s without a reply, this button must close the form: on a phone without a back key there is no other way to close it.
  await press(page, '取消')
  await sees(page, '正在提交，请稍候')
  await name.waitFor({ state: 'hidden' })
  await add('护林队')
  release()
  await sees(page, '添加成功')
  await name.waitFor({ state: 'hidden' })
  // Compares the whole list, so a group that was stored twice would fail here.
  expect(added()).toEqual(['护校队', '护林队'])
})

it('asks the user before it sends a second answer to a notice if the first one may have arrived, even if their texts differ', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|Gateway Timeout/)
  // Looked up once, so that both answers go to the same notice.
  const route = receivedNotice()
  await signIn(page, 'test4', '/pages/user/user')
  async function answer(words: string) {
    await page.goto(`/#${route}`)
    await openReply(page)
    await page.getByPlaceholder('请输入您的意见！').fill(words)
    await press(page, '提 交')
  }
  platform.trouble('addWorkMsgAnswer', { http: 504 })
  await answer('准时到。')
  await press(page, '我知道了')
  await press(page, '取消')
  await press(page, '返回')
  // Differs from the first answer by one character, so comparing the texts would not reveal a
  // possible duplicate.
  await answer('我准时到。')
  await sees(page, '上次提交的内容可能已经保存，这次仍要提交吗？')
})

it('if the user has left the page before a reply is lost, names that page in the error message', async ({ page, allowedErrors }) => {
  allowedErrors.push(/UNAVAILABLE|503|504/)
  await signIn(page, 'test4', '/pages/user/user')
  await page.goto(`/#${receivedNotice()}`)
  await openReply(page)
  await page.getByPlaceholder('请输入您的意见！').fill('收到')
  // Set just before sending, when the page has already loaded.
  loseConnection('addWorkMsgAnswer')
  await press(page, '提 交')
  await sees(page, '请稍候')
  await page.evaluate(() => history.back())
  await page.getByPlaceholder('请输入您的意见！').waitFor({ state: 'hidden' })
  // The first step back closed the form; this one leaves the page. The message then appears
  // elsewhere, so it must say in quotation marks which page it is about.
  await press(page, '返回')
  await sees(page, /“.+”：网络不稳定，未收到回复，本次操作可能已经成功/)
})
