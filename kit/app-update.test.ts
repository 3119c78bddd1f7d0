import { beforeEach, expect, it, vi } from 'vitest'
import { checkForUpdate } from './app-update'
import { platform } from './device/platform'
import { runtime } from './device/runtime'
import { download } from './files/transfer'
import { http } from './http'
import * as feedback from './messages/feedback'

vi.mock('./device/platform')
vi.mock('./messages/feedback')
vi.mock('./files/transfer')

const titles: string[] = []
/**
 * `update` uses the loading handle in two ways: it calls `text` for progress and passes the handle
 * itself to `finally` to close it. The mock therefore has to be a function with a method.
 */
const closeWaiting = Object.assign(vi.fn(), { text: (text: string) => void titles.push(text) })
const install = vi.spyOn(runtime, 'install').mockResolvedValue()

beforeEach(() => {
  vi.clearAllMocks()
  // Empties the array in place, because `closeWaiting.text` keeps pushing to this same array.
  titles.length = 0
  vi.mocked(platform).mockReturnValue('android')
  runtime.version = '1.0.3.2'
  vi.spyOn(console, 'log').mockReturnValue()
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(feedback.loading).mockReturnValue(closeWaiting)
  vi.mocked(feedback.confirm).mockResolvedValue(true)
})

function check(answer: unknown, showLatest?: boolean) {
  vi.spyOn(http, 'get').mockResolvedValue(answer)
  return checkForUpdate({ baseUrl: 'https://app.test', appName: 'qelt_app', showLatest })
}

it.each([
  ['1032', false],
  [1032, false],
  ['1031', true],
  [1040, true],
])('offers an update from version 1.0.3.2 to %s: %s', async (version, isUpdate) => {
  vi.mocked(feedback.confirm).mockResolvedValue(false)
  await check({ version, filePath: 'app.apk', appText: '新功能' }, true)
  expect(feedback.confirm).toHaveBeenCalledTimes(isUpdate ? 1 : 0)
  expect(feedback.alert).toHaveBeenCalledTimes(isUpdate ? 0 : 1)
  expect(download).not.toHaveBeenCalled()
})

it('asks the user about an update only after `mayAsk` has resolved', async () => {
  let allow = () => {}
  const mayAsk = () => new Promise<void>(resolve => allow = resolve)
  vi.spyOn(http, 'get').mockResolvedValue({ version: '1040', filePath: 'app.apk' })
  vi.mocked(feedback.confirm).mockResolvedValue(false)
  const checked = checkForUpdate({ baseUrl: 'https://app.test', appName: 'qelt_app', mayAsk })
  // A timer runs after the pending promise callbacks, so by now the check is waiting in `mayAsk`
  // and `allow` holds the real `resolve`. Without this pause, `allow()` would call the empty
  // function and the check would never finish.
  await new Promise(resolve => setTimeout(resolve))
  expect(feedback.confirm).not.toHaveBeenCalled()
  allow()
  await checked
  expect(feedback.confirm).toHaveBeenCalledOnce()
})

it.each(['web', 'ios'] as const)('does not offer the Android package on %s', async (system) => {
  vi.mocked(platform).mockReturnValue(system)
  await check({ version: '1040', filePath: 'app.apk' })
  expect(feedback.alert).not.toHaveBeenCalled()
  await check({ version: '1040', filePath: 'app.apk' }, true)
  expect(feedback.alert).toHaveBeenCalledOnce()
  expect(feedback.confirm).not.toHaveBeenCalled()
})

it('tells the user that the check has failed if the reply is an error page or incomplete', async () => {
  for (const answer of ['<html>', {}, { version: '1040' }, undefined])
    await check(answer, true)
  expect(feedback.confirm).not.toHaveBeenCalled()
  expect(feedback.alert).not.toHaveBeenCalled()
  expect(feedback.toast).toHaveBeenCalledTimes(4)
})

it('shows the progress of the download, then installs the package', async () => {
  const blob = new Blob(['PK package'])
  vi.mocked(download).mockImplementation(async (_, onProgress) => {
    for (const received of [0, 500, 999])
      onProgress!(received, received && 1000)
    return { status: 200, url: 'blob:1', blob }
  })
  await check({ version: '1040', filePath: 'a/app.apk' })
  expect(titles).toEqual(['已连接到服务器', '  正在下载50%  ', '  正在下载99%  '])
  expect(install).toHaveBeenCalledWith(blob, 'app.apk')
  expect(download).toHaveBeenCalledExactlyOnceWith('https://app.test/download/a/app.apk', expect.anything(), expect.anything())
  expect(closeWaiting).toHaveBeenCalled()
})

it('removes the loading mask and installs nothing if the download fails', async () => {
  vi.mocked(download).mockResolvedValueOnce({ status: 404, url: '', blob: new Blob() })
  await check({ version: '1040', filePath: 'app.apk' })
  expect(feedback.alert).toHaveBeenCalledWith('版本更新失败:404')

  // The status 200 does not suffice: the content must start with "PK", and this page starts with
  // "<h".
  const signInPage = { status: 200, url: 'blob:1', blob: new Blob(['<html>']) }
  for (const failed of [Promise.reject(new Error('断网')), Promise.resolve(signInPage)]) {
    vi.mocked(download).mockReturnValueOnce(failed)
    await check({ version: '1040', filePath: 'app.apk' })
    expect(feedback.toast).toHaveBeenLastCalledWith('更新失败', expect.anything())
  }
  expect(install).not.toHaveBeenCalled()
  // One call for the status 404 and two from the loop: `finally` closes the mask for a rejected
  // download as well.
  expect(closeWaiting).toHaveBeenCalledTimes(3)
})

it('cancels the download if the user presses the back key', async () => {
  vi.mocked(download).mockImplementationOnce((_, __, signal) => new Promise((_, reject) => {
    // Listen before cancelling: the next line aborts at once, and a listener added later would
    // miss the event, leaving the promise pending.
    signal!.addEventListener('abort', reject)
    vi.mocked(feedback.loading).mock.lastCall![1]!()
  }))
  await check({ version: '1040', filePath: 'app.apk' })
  expect(feedback.toast).toHaveBeenLastCalledWith('已取消更新')
})
