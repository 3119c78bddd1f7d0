// What a loan applicant does in the app, as functions for the tests. The functions that open a page work from any page of the app.
import type { Page } from 'playwright-core'
import { identityNumber } from '@platform/identity-number'
import { choose, chooseDate, fill, press, sees, top } from '../gestures'

export const loanPages = '/packages/tavlo-xyloan-app/pages'

export async function openLoanHome(page: Page) {
  await page.goto(`/#${loanPages}/index/index`)
  await top(page).getByRole('button', { name: '办事指南' }).waitFor()
}

export async function openMyLoans(page: Page) {
  await openLoanHome(page)
  await press(page, '我的贷款')
  await sees(page, '贷款总额：')
}

/** Taps the list row that begins with this text. */
export const tapRow = (page: Page, title: string) => top(page).getByRole('button', { name: new RegExp(`^[\\uE000-\\uF8FF\\s]*${title}(\\s|$)`) }).click()

export const answer = (page: Page, question: string, choice: string) => top(page).getByRole('radiogroup', { name: question }).getByRole('radio', { name: choice }).click()

interface LoanRequest {
  /** In units of 10,000 yuan (万元). */
  amount?: string
  bank?: string
}

/** Fills in an empty application form for a private person, but does not tick the checkbox that accepts the contract. */
export async function fillApplication(page: Page, { amount = '10', bank = '农信社' }: LoanRequest = {}) {
  await choose(page, '申请主体', '个人')
  await fill(page, { 申请金额: amount, 还款来源: '苹果销售收入' })
  await choose(page, '贷款用途', '资金周转')
  await choose(page, '使用时间', '12个月')
  await choose(page, '申请贷款银行', bank)
  await answer(page, '是否需要担保公司担保', '是')
  await fill(page, { 姓名: '王春生', 联系电话: '13800001234', 身份证号: identityNumber('990121', '19850312', 123), 详细地址: '柳湾村12号' })
  await choose(page, '婚姻状况', '未婚')
  await choose(page, '实际经营地址', 'Wenlo县')
  await choose(page, '个人征信记录', '个人征信报告正常，且无个人贷款记录')
  await answer(page, '是否有营业执照', '否')
}

export async function startApplication(page: Page) {
  await openLoanHome(page)
  await press(page, '我要贷款')
  await press(page, '我符合条件，立即申请')
}

/** Fills in and saves a new application. The app then shows the overview of the application. */
export async function apply(page: Page, request?: LoanRequest) {
  await startApplication(page)
  await fillApplication(page, request)
  await press(page, '我已阅读并同意', 'checkbox')
  await press(page, '提交')
  await sees(page, '提额锦囊')
}

/** Fills in a new collateral. `number`: its position among the collaterals in the form, starting at 1. */
export async function fillCollateral(page: Page, number = 1) {
  const entry = top(page).getByRole('region', { name: `抵押物${number}` })
  for (const [name, value] of Object.entries({ 抵押人: '杨怡', 名称: '仓库', 账目价值: '90', 市场价值: '80', 抵押率: '70', 抵押价值: '56', 详细地址: '村东', 基础信息: '钢结构' }))
    await entry.getByRole('textbox', { name, exact: true }).fill(value)
  for (const [label, name] of [['类别', '质押'], ['抵(质)押物所在地', 'Wenlo县']]) {
    await entry.getByRole('button', { name: label }).click()
    const option = page.getByRole('option', { name }).or(page.getByRole('menuitemradio', { name })).last()
    await option.click()
    await option.waitFor({ state: 'hidden' })
  }
  await chooseDate(page, '构建时间', '', entry)
  await entry.getByRole('radiogroup', { name: '是否办理抵押登记' }).getByRole('radio', { name: '是' }).click()
}

export async function openOverview(page: Page) {
  await openMyLoans(page)
  await tapRow(page, '补充资料')
  await sees(page, '提额锦囊')
}

export async function handIn(page: Page) {
  await openOverview(page)
  await press(page, '马上借')
  await press(page, '确定')
  await sees(page, '信息已提交')
  await press(page, '返回首页')
  await top(page).getByRole('button', { name: '办事指南' }).waitFor()
}

/** Checks the progress page. `steps`: the current step of the application, then the current step of each drawdown. */
export async function seesProgress(page: Page, ...steps: string[]) {
  await openMyLoans(page)
  await tapRow(page, '申请进度')
  for (const [index, step] of steps.entries())
    await top(page).locator('[aria-current=step]').nth(index).filter({ hasText: step }).waitFor()
}

export async function openCreditLine(page: Page) {
  await openMyLoans(page)
  await tapRow(page, '额度记录')
  await sees(page, '可借额度')
}

export const cardNumber = '6230990000000012345'

/** Fills in the form for paying the premium. `drawOn`: the amount of the first drawdown, in units of 10,000 yuan. */
export async function fillPremium(page: Page, { drawOn = '5' } = {}) {
  await chooseDate(page, '支付时间')
  await fill(page, { 支用金额: drawOn, 收款卡号: cardNumber, 还款卡号: cardNumber })
}

export async function payPremium(page: Page, first?: { drawOn: string }) {
  await openCreditLine(page)
  await press(page, '缴纳保费')
  await fillPremium(page, first)
  await press(page, '确认并提交')
  await sees(page, '提交成功', '可借额度')
}

export async function sendDrawdown(page: Page, yuan: string) {
  await openCreditLine(page)
  await press(page, '再次支用')
  await fill(page, { 使用金额: yuan })
  await press(page, '确认')
}

export async function drawOn(page: Page, yuan: string) {
  await sendDrawdown(page, yuan)
  await sees(page, '提交成功')
}

/** Opens the list of the user's drawdowns, and taps the button `action` of the drawdown at `index`. */
export async function actOnDrawdown(page: Page, action: string, index = 0) {
  await openMyLoans(page)
  await press(page, '查看')
  await top(page).locator('.card', { hasText: '借款期限' }).nth(index).getByRole('button', { name: action }).click()
}

/** Both amounts are in yuan. */
interface Repayment { capital: string, interest: string }

export async function sendRepayment(page: Page, { capital, interest }: Repayment, index = 0) {
  await actOnDrawdown(page, '上传还款证明', index)
  await press(page, '提前还款')
  await press(page, '确认')
  await fill(page, { 现总还款额: (Number(capital) + Number(interest)).toFixed(2), 还款本金: capital, 利息: interest })
  await press(page, '提交')
}

export async function repayEarly(page: Page, repayment: Repayment, index = 0) {
  await sendRepayment(page, repayment, index)
  await sees(page, '提交成功', '借款期限')
}

export async function askRelease(page: Page, index = 0) {
  await actOnDrawdown(page, '发起解保', index)
  await press(page, '提交')
  await press(page, '确定')
  await sees(page, '解保中')
}
