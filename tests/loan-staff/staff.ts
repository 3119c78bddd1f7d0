// What the loan staff do in the app, as functions for the tests.
import type { Page } from 'playwright-core'
import { fill, givePicture, press, sees, text, top } from '../gestures'
import { answer, tapRow } from '../loan/applicant'

export const staffPages = '/packages/tavlo-xyloan-app/pages'
export const taskList = `${staffPages}/review/matter`

/** The card with this applicant's name in a list. */
export const cardOf = (page: Page, name: string) => top(page).locator('.card').filter({ has: page.getByRole('heading', { name: new RegExp(`(^|：)${name}$`) }), visible: true })

/** Taps the button of this applicant's task in the list. */
export const openTask = (page: Page, name: string) => cardOf(page, name).getByRole('button').click()

export async function answerAll(page: Page, answers: Record<string, string>) {
  for (const [question, choice] of Object.entries(answers))
    await answer(page, question, choice)
}

/** Sets the date field with this label to today, or with `nextYear` to the same day of the next year. */
export async function chooseDay(page: Page, label: string, { nextYear = false } = {}) {
  await tapRow(page, label)
  if (nextYear)
    await text(page, `${await page.evaluate(() => new Date().getFullYear()) + 1}年`).click()
  await press(page, '确定')
  await text(page, '确定').waitFor({ state: 'hidden' })
}

export async function giveVerdict(page: Page, result = '同意', comment = '情况属实') {
  await answer(page, '审核结果', result)
  await fill(page, { 审核意见: comment })
}

/**
 * Sends the form of a task, and waits until the next page shows the text `next`. The default is a button on the start page of the loan
 * staff, which leads to the home page of the app.
 */
export async function submit(page: Page, button = '提交', next = '返回首页') {
  await press(page, button)
  await sees(page, '提交成功', next)
}

export const admitted = { 资料提供是否完整: '是', 主体资格是否符合公司准入条件: '是', 信用状况是否符合公司征信要求: '是' }
export const released = { 是否解除抵押反担保措施: '是', 是否解除质押反担保措施: '否', 是否收到债权人担保责任解除文件: '是', 是否退客户权属证件: '否' }

export async function fillAppraisal(page: Page, verdict: string) {
  await answerAll(page, { '1.是否参与': '否', '2.是否游手': '否', '3.是否重点': '是', '4.是否长期': '否', '5.是否有劳动': '是', '6.经营能力': '好', '7.种(养)殖': '一般', '8.是否同意': verdict })
  await fill(page, { '9.填写原因/意见': '为人踏实' })
}

/** Fills in the form for a payout of this amount (in units of 10,000 yuan), with a term of one year from today. */
export async function fillDisbursement(page: Page, amount: string, result = '放款完成') {
  await fill(page, { 银行实际放款金额: amount })
  await chooseDay(page, '放款日期')
  await chooseDay(page, '贷款期限')
  await chooseDay(page, '至', { nextYear: true })
  await giveVerdict(page, result)
}

export const picturesOf = (page: Page, label: string) => top(page).getByRole('group', { name: label, exact: true }).locator('img')

/** Adds a picture to the row with this label, and waits until it is shown there. */
export async function attach(page: Page, label: string) {
  const row = top(page).getByRole('group', { name: label, exact: true })
  await givePicture(page, () => row.getByRole('button', { name: '添加图片' }).click())
  await picturesOf(page, label).first().waitFor()
}

export const detach = (page: Page, label: string) => top(page).getByRole('group', { name: label, exact: true }).getByRole('button', { name: /删除/ }).first().click()
