import type { Page } from 'playwright-core'
import { choose, chooseDate, fill, press, sees, text, top } from '../app'

export const start = '/pages/epidemic/index'
export const reported = '/pages/epidemic/epidemicReported'
export const centre = '/pages/epidemic/organCenter'
export const homeVillage = ['Harlu省', 'Mirran市', 'Wenlo县', '青禾镇', '柳湾村']

/**
 * Chooses a place in the picker with this label. `names` are the areas from the province down. `within` is the part of the page with the
 * picker's button.
 */
export async function choosePlace(page: Page, label: string, names: string[], within = top(page)) {
  await within.getByRole('button', { name: new RegExp(`^${label} `) }).click()
  for (const name of names)
    await page.getByRole('option', { name }).click()
  await press(page, '确认')
  await text(page, '选择区域').waitFor({ state: 'hidden' })
}

export async function fillClockIn(page: Page, temperature: string) {
  await fill(page, { '1.您的今日体温 ℃': temperature, '9.详细地址': '柳湾村12号' })
  for (const no of await top(page).getByRole('radio', { name: /否$/ }).all())
    await no.click()
  await choosePlace(page, '8.选择当前所在城市', homeVillage)
}

/** Fills in the trip with this index in the form "返村上报" (a return to the village). The destination is the home village, the dates are today. */
export async function fillTrip(page: Page, index: number, reason: string, legs: [from: string[], transport: string, number: string][]) {
  const trip = top(page).locator('.card', { hasText: '回村事由' }).nth(index)
  await trip.getByRole('textbox', { name: '回村事由' }).fill(reason)
  for (const [at, [from, transport, number]] of legs.entries()) {
    if (at)
      await trip.getByRole('button', { name: '增加中转地' }).click()
    await choosePlace(page, at ? `中转地${at}` : '始发地', from, trip)
    await trip.getByRole('button', { name: /^交通方式/ }).nth(at).click()
    await page.getByRole('option', { name: transport }).click()
    await page.getByRole('option').first().waitFor({ state: 'hidden' })
    await trip.getByRole('textbox', { name: /车牌号/ }).nth(at).fill(number)
  }
  await choosePlace(page, '目的地', homeVillage, trip)
  await chooseDate(page, '出发日期', '', trip)
  await chooseDate(page, '预计到达日期', '', trip)
}

export function fillPerson(page: Page, { realName, idCard, mobilePhone }: { realName: string, idCard: string, mobilePhone: string }) {
  return fill(page, { 姓名: realName, 身份证号: idCard, 手机号码: mobilePhone })
}

export async function fillVisit(page: Page, visitor: Parameters<typeof fillPerson>[1]) {
  await fillPerson(page, visitor)
  await choosePlace(page, '从哪里来', ['Harlu省', 'Selva市', 'Dorin县'])
  await choosePlace(page, '选择来访村', homeVillage)
}

export async function fillWatched(page: Page, person: Parameters<typeof fillPerson>[1]) {
  await fillPerson(page, person)
  await choose(page, '人员类型', '来访人口')
}

export const rows = (page: Page) => top(page).locator('.list-row')

export async function tap(page: Page, words: string | RegExp) {
  await text(page, words).first().click()
}

export async function filterBy(page: Page, title: string, option: string) {
  await press(page, title)
  const item = top(page).getByRole('menuitem', { name: option })
  await item.click()
  await item.waitFor({ state: 'hidden' })
}

/** Scrolls until the list has loaded `count` rows. */
export async function scrollTo(page: Page, count: number) {
  await rows(page).first().waitFor()
  for (let shown = await rows(page).count(); shown < count; shown = await rows(page).count()) {
    await rows(page).last().scrollIntoViewIfNeeded()
    await rows(page).nth(shown).waitFor()
  }
}

export const shows = (page: Page, title: string) => top(page).getByRole('heading', { level: 1, name: title, exact: true }).waitFor()

/** Goes back, and waits for the page with this title. */
export async function backTo(page: Page, title: string) {
  await press(page, '返回')
  await shows(page, title)
}

/** The number of people that the page shows after these words: 3 for "返村人员 3人". */
export async function figure(page: Page, words: string) {
  const pattern = new RegExp(`${words}\\s*(\\d+)\\s*人`)
  await sees(page, pattern)
  return Number(pattern.exec((await top(page).textContent())!)![1])
}

/** Matches the errors that the console shows when a call gets no reply. */
export const lost = /50[34]|UNAVAILABLE|网络/
