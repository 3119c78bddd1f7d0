/*
 * Tests how a field of picture ids changes while pictures are chosen, uploaded, retried and
 * removed. `useStoredPictures` and `storePictures` run for real; the file chooser, the upload, the
 * shrinking, the log and the messages are mocked. The mocked upload answers with the file's name
 * as the id, so the expected lists can be read as file names.
 */
import { choosePictures, upload } from '@kit/files'
import { confirm } from '@kit/messages'
import { beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { storePictures } from './store-pictures'
import { useStoredPictures } from './use-stored-pictures'

vi.mock('@kit/log')
// `loading` has to return a function that also has `text`, because `storePictures` uses the mask
// both ways.
vi.mock('@kit/messages', () => ({ confirm: vi.fn(), loading: () => Object.assign(() => {}, { text: () => {} }), messageOf: String, toast: vi.fn() }))
// `readPictures` takes the same object back from `shrink` as a sign of an unreadable file. Names
// ending in .pdf take that path; other files must come back as new objects.
vi.mock('@kit/files', () => ({ choosePictures: vi.fn(), upload: vi.fn(), shrink: (file: File) => file.name.endsWith('.pdf') ? file : new File([], file.name) }))

const choose = vi.mocked(choosePictures)
const send = vi.mocked(upload)
const files = (...names: string[]) => names.map(name => new File([], name))
const stored = (id: string) => ({ status: 200, body: JSON.stringify({ anyfileTempPathName: id }) })
const lost = new Error('网络连接失败')

beforeEach(() => {
  // The reset also drops replies queued with `mockResolvedValueOnce`, so the default upload has to
  // be set after it.
  vi.resetAllMocks()
  send.mockImplementation(async (_url, file) => stored((file as File).name))
})

function field(text: string) {
  const reports: string[] = []
  return { reports, ...useStoredPictures(ref(text), (_event, ids) => reports.push(ids), 8) }
}

// The first report is '' because `replace` takes the portrait away before the choice ends. When an
// upload fails, the reset `confirm` returns undefined, which counts as declining the retry.
it.each([
  { when: 'a picture is stored', chosen: files('b'), reports: ['', 'b'] },
  { when: 'the user chooses none', chosen: [], reports: ['', 'a'] },
  { when: 'the file is not a picture', chosen: files('b.pdf'), reports: ['', 'a'] },
  { when: 'the connection breaks', chosen: files('b'), fails: () => send.mockRejectedValue(lost), reports: ['', 'a'] },
  { when: 'the reply has no id', chosen: files('b'), fails: () => send.mockResolvedValue({ status: 500, body: '<html>' }), reports: ['', 'a'] },
])('replaces the old portrait only if a new one has been stored: $when', async ({ chosen, fails, reports }) => {
  choose.mockResolvedValue(chosen)
  fails?.()
  const portrait = field('a')
  await portrait.replace()
  expect(portrait.reports).toEqual(reports)
})

// The second tap finds a choice still open and so keeps the saved 'a', instead of saving the field
// that the first tap has emptied.
it('restores the portrait if the user has tapped it twice and then chooses none', async () => {
  choose.mockResolvedValue([])
  const { reports, replace } = field('a')
  await Promise.all([replace(), replace()])
  expect(reports.at(-1)).toBe('a')
})

it('shows the portrait that was chosen last, even if the phone hands over an older choice later', async () => {
  let handOver = (_files: File[]) => {}
  choose.mockReturnValueOnce(new Promise(resolve => handOver = resolve)).mockResolvedValueOnce(files('new'))
  const { reports, replace } = field('a')
  const older = replace()
  await replace()
  // Tap 2 has already stored 'new'. The older upload belongs to tap 1, which is not greater than
  // 2, so its id is dropped.
  handOver(files('old'))
  await older
  expect(reports.at(-1)).toBe('new')
})

it('keeps the other pictures when one is added or removed', async () => {
  choose.mockResolvedValue(files('c'))
  const { reports, add, remove } = field('a,b')
  await add()
  remove('a')
  expect(reports).toEqual(['a,b,c', 'b,c'])
})

it.each([
  { choice: '重新上传', isRetried: true, ids: ['a', 'b', 'c'], retry: ['send b', 'end b'] },
  { choice: '放弃', isRetried: false, ids: ['a', 'c'], retry: [] },
])('uploads one picture after the other, and returns the stored ones in the order of the choice, if one has failed and the user taps $choice', async ({ isRetried, ids, retry }) => {
  vi.mocked(confirm).mockResolvedValueOnce(isRetried)
  const events: string[] = []
  send.mockImplementation(async (_url, file) => {
    const { name } = file as File
    events.push(`send ${name}`)
    // This wait gives a parallel upload time to start, so 'send b' would then appear before 'end
    // a'.
    await new Promise(resolve => setTimeout(resolve))
    // `push` returns the new length. The 4th event is the first 'end b', so only that upload
    // fails; a retry of b ends as the 8th event and succeeds.
    if (events.push(`end ${name}`) === 4)
      throw lost
    return stored(name)
  })
  expect(await storePictures(files('a', 'b', 'c'))).toEqual(ids)
  expect(events).toEqual(['send a', 'end a', 'send b', 'end b', 'send c', 'end c', ...retry])
})
