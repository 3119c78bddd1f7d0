/*
 * Checks which error texts are shown to users and which give way to the fallback, and that toasts
 * replace each other.
 */
import { expect, it, vi } from 'vitest'
import { messageOf, toast } from './feedback'

vi.mock('../log')

it.each([
  [{ code: 7, message: '没有权限' }, '没有权限'],
  ['请先登录!', '请先登录!'],
  [new Error('查无此人'), '查无此人'],
  [{ message: '' }, '提交失败'],
  [undefined, '提交失败'],
  [{ code: 14, message: 'upstream connect error or disconnect/reset before headers' }, '提交失败'],
  ['userInfo', '提交失败'],
  [new SyntaxError('Unexpected token 系 in JSON at position 0'), '提交失败'],
  [new Error('Unable to preload CSS for http://here/style.css'), '提交失败'],
])('after the error %o shows "%s"', (error, text) => {
  expect(messageOf(error, '提交失败')).toBe(text)
})

it('removes a toast as soon as a newer one is shown', async () => {
  const first = toast('第一', { duration: 60_000 })
  toast('第二')
  // The first toast would last a minute, so this resolves in time only because the second one ends
  // it.
  await first
  expect(document.body.textContent).toBe('第二')
})
