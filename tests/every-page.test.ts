import process from 'node:process'
import { describe } from 'vitest'
import { findPages } from '../kit/build/page-routes'
import { expect, it, signIn } from './app'
import { visits } from './visits'

/** Errors in the console fail it, like any other flow. */
describe('every page opens for a role that may', () => {
  it.for(findPages(process.cwd()).map(([route]) => route))('%s', async (route, { page }) => {
    const { as = 'test3', query } = visits[route] ?? {}
    await signIn(page, as, query ? `${route}?${new URLSearchParams(query())}` : route)
    await page.waitForLoadState('networkidle')
    expect(page.url()).toContain(route)
    expect(await page.getByText(/加载失败|页面出错了|页面打开失败/).count()).toBe(0)
    const words = await page.locator('.page-host').last().textContent() ?? ''
    expect(words.trim() || await page.locator('.page-host iframe').count()).toBeTruthy()
  })
})
