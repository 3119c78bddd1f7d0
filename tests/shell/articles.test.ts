/*
 * Checks how the app displays articles whose HTML comes from Word or web pages, and how it saves a
 * file from an embedded page. Except for the last test, each one replaces the reply of
 * `getArticleDetail` with its own HTML and then signs in directly at the article, so the reply has
 * to be set first. Most checks measure boxes in the browser and compare them with the box of
 * `.rich-text`, because the faults they look for are visible only in the layout.
 */
import { Buffer } from 'node:buffer'
import { cmsService } from '@proto/cms/service'
import { elapse, expect, it, platform, press, signIn, text, top } from '../app'

/** A WAV file with 30 seconds of silence. */
function silence() {
  const rate = 8000
  // 44 bytes of header and one byte for each sample: 44 + 30 * 8000 = 240044. Samples of 8 bits
  // are unsigned in WAV, so silence is the middle value 128 and not 0.
  const wav = Buffer.alloc(44 + 30 * rate, 128)
  // The dots only keep four bytes free for the size, which the loop writes at offset 4.
  wav.write('RIFF....WAVEfmt ')
  wav.write('data', 36)
  // Pairs of offset and value. Two entries pack two 16-bit fields into one number, low half first:
  // 0x10001 is format 1 (PCM) with 1 channel, and 0x80001 is 1 byte per sample frame with 8 bits
  // per sample. The sizes are 240036 for the rest of the file and 240000 for the samples.
  for (const [at, value] of [[4, wav.length - 8], [16, 16], [20, 0x10001], [24, rate], [28, rate], [32, 0x80001], [40, wav.length - 44]] as const)
    wav.writeUInt32LE(value, at)
  return wav
}

it('scrolls to the footnotes of a text from Word, and stops the sound of an article when another page opens', async ({ page }) => {
  await page.route('**/song.wav', route => route.fulfill({ contentType: 'audio/wav', body: silence() }))
  // The hundred short paragraphs push the footnote out of view, so that it can only be seen after
  // scrolling.
  platform.answer(cmsService, { getArticleDetail: () => ({
    title: '村歌',
    articleDetail: `<p id="webkit">歌词<a href="#_ftn1" name="_ftnref1">[1]</a></p><audio controls src="/song.wav"></audio>${'<p>啦</p>'.repeat(100)}<p><a href="#_ftnref1" name="_ftn1">[注]</a></p>`,
  }) })
  await signIn(page, 'test4', '/pages/government/villageManage/villageNews/villageDetail?id=4')
  await press(page, '[1]', 'link')
  await expect.poll(() => text(page, '[注]').evaluate(note => note.getBoundingClientRect().top < innerHeight)).toBe(true)
  expect(page.context().pages()).toHaveLength(1)
  // Browsers expose an element's id as a property of `window`. If the article kept its id, code
  // that looks for `window.webkit` would find a paragraph.
  expect(await page.evaluate(() => 'webkit' in window)).toBe(false)

  const audio = page.locator('audio')
  await audio.evaluate((audio: HTMLAudioElement) => audio.play())
  // Changing only the hash moves on inside the app without a reload. A reload would end the sound
  // in any case and prove nothing.
  await page.evaluate(() => location.hash = '/pages/user/about')
  await text(page, '关于我们').first().waitFor()
  // Sound that has run to its end also counts as paused. The 30 seconds of the file make sure that
  // it was the app that stopped it.
  expect(await audio.evaluate((audio: HTMLAudioElement) => audio.paused)).toBe(true)
})

it('wraps long lines of pasted text, and opens nothing for a link without an address', async ({ page }) => {
  const line = '从网页上粘贴的文字，'.repeat(9)
  // The same style is written with and without a space after the colon, and once with a second
  // property behind it, so matching one fixed spelling is not enough.
  platform.answer(cmsService, { getArticleDetail: () => ({
    title: '通知',
    articleDetail: `<p style="white-space: pre; color: red">${line}</p><p style="white-space:pre">${line}</p><a href="">附件</a>`,
  }) })
  await signIn(page, 'test4', '/pages/government/villageManage/villageNews/villageDetail?id=4')
  await press(page, '附件', 'link')
  // Gives a new tab time to open before the pages are counted. An empty `href` refers to the
  // current page, so following it would open the app again.
  await elapse(page)
  expect(page.context().pages()).toHaveLength(1)
  expect(await top(page).locator('.rich-text p').evaluateAll(lines => lines.map(line => line.scrollWidth > line.clientWidth))).toEqual([false, false])
})

it('shows text from Word that is indented to the left, and lets the user scroll to the end of a block that is too wide', async ({ page }) => {
  const line = '一二三四五六七八九十'.repeat(9)
  // The first style would put the text left of the article, and the second its first line at 5 -
  // 21 = -16pt. The others are hanging indents that end exactly at the edge: 21 - 21 = 0 and 200 -
  // 200 = 0.
  platform.answer(cmsService, { getArticleDetail: () => ({
    title: '通知',
    articleDetail: `${['margin-left:-21pt', 'margin-left:5pt;text-indent:-21pt', 'margin-left:21pt;text-indent:-21pt', 'margin-left:200pt;text-indent:-200pt'].map(style => `<p style="${style}">${line}</p>`).join('')}<section style="max-width:677px;width:677px">${line}</section>`,
  }) })
  await signIn(page, 'test4', '/pages/government/villageManage/villageNews/villageDetail?id=4')
  const article = top(page).locator('.rich-text')
  const { x, width } = (await article.boundingBox())!
  // Measures anew at each call, so that polling it follows the scrolling.
  const rightEdge = async () => {
    const box = (await article.locator('section').boundingBox())!
    return box.x + box.width
  }
  // A range around the text is needed here, because the box of the paragraph itself does not show
  // where an indented line begins.
  const leftEdges = await article.locator('p').evaluateAll(paragraphs => paragraphs.map((paragraph) => {
    const range = document.createRange()
    range.selectNodeContents(paragraph)
    return range.getBoundingClientRect().x
  }))
  // 5pt are 6.7 px.
  expect(leftEdges.map(edge => Math.round(edge - x))).toEqual([0, 7, 0, 0])
  // Proves that the block sticks out at first. Otherwise the check after scrolling would pass
  // without any movement.
  expect(await rightEdge()).toBeGreaterThan(x + width)
  // The wheel acts on whatever is under the mouse, so the mouse has to be over the article.
  await article.hover()
  await page.mouse.wheel(1000, 0)
  await expect.poll(rightEdge).toBe(x + width)
})

it('shows the whole of a signature that was placed for a sheet of A4, and of a picture in an indented paragraph', async ({ page }) => {
  const picture = 'data:image/svg+xml,%3Csvg xmlns="http://www.w3.org/2000/svg" width="600" height="400"/%3E'
  platform.answer(cmsService, { getArticleDetail: () => ({
    title: '通知',
    articleDetail: `${['margin-left:320pt', 'text-indent:320pt', 'text-indent:24em'].map(style => `<p style="${style}"><span>村委会</span></p>`).join('')}<div style="text-indent:2em"><p><span><img src='${picture}'></span></p><p><span>春耕</span></p></div>`,
  }) })
  await signIn(page, 'test4', '/pages/government/villageManage/villageNews/villageDetail?id=4')
  const article = top(page).locator('.rich-text')
  const { x, width } = (await article.boundingBox())!
  const edges = () => article.locator('span, img').evaluateAll(elements => elements.map((element) => {
    const { left, right } = element.getBoundingClientRect()
    return [left, right].map(Math.round)
  }))
  // In document order, index 3 is the span around the picture and index 4 the picture. It is 600
  // px wide by itself and has to fit the article exactly, without the indent it would inherit.
  // Polling allows for the time the picture takes to load.
  await expect.poll(async () => (await edges())[4]).toEqual([x, x + width])
  const rest = (await edges()).filter((_, index) => index !== 3 && index !== 4)
  // The three signatures and the text 春耕 must stay visibly indented, but end inside the article.
  // Simply removing every indent would fail the first condition.
  expect(rest.map(([left, right]) => left! >= x + 30 && right! <= x + width)).toEqual([true, true, true, true])
})

it('shows an indented heading on one line', async ({ page }) => {
  platform.answer(cmsService, { getArticleDetail: () => ({
    title: '通知',
    articleDetail: '<section style="display:inline-block;text-indent:2em">春耕备耕</section><p>补贴对象</p>',
  }) })
  await signIn(page, 'test4', '/pages/government/villageManage/villageNews/villageDetail?id=4')
  const heightOf = async (tag: string) => (await top(page).locator(`.rich-text ${tag}`).boundingBox())!.height
  // The paragraph has one line, so a heading that wraps because of its indent would be higher.
  expect(await heightOf('section')).toBe(await heightOf('p'))
})

it('shows the numbers of a list', async ({ page }) => {
  platform.answer(cmsService, { getArticleDetail: () => ({ title: '通知', articleDetail: '<ol style="padding-left: 20px"><li>补贴对象</li></ol>' }) })
  await signIn(page, 'test4', '/pages/government/villageManage/villageNews/villageDetail?id=4')
  const item = top(page).locator('.rich-text li')
  // A stylesheet that resets lists would give `none` here.
  expect(await item.evaluate(element => getComputedStyle(element).listStyleType)).toBe('decimal')
  // The numbers are to the left of the items.
  expect((await item.boundingBox())!.x).toBeGreaterThan((await top(page).locator('.rich-text').boundingBox())!.x + 20)
})

it('saves an attachment of an outside page', async ({ page }) => {
  // Plays the outside site: addresses that end in .doc return a Word file, and others a page that
  // links to it.
  await page.route('https://news.test/**', route => route.request().url().endsWith('.doc')
    ? route.fulfill({ contentType: 'application/msword', body: 'text' })
    : route.fulfill({ contentType: 'text/html; charset=utf-8', body: '<a href="/1.doc">附件1.doc</a>' }))
  await signIn(page, 'test4', `/views/webview?url=${encodeURIComponent('https://news.test/')}`)
  const attachment = top(page).frameLocator('iframe').getByText('附件1.doc')
  await attachment.waitFor()
  // Playwright does not notice that the new page still ignores taps, because the link is in an iframe.
  await page.locator('.page-paused').waitFor({ state: 'detached' })
  // Starts to listen before the click, because the download could begin before a later listener is
  // in place.
  const [saved] = await Promise.all([page.waitForEvent('download'), attachment.click()])
  // The name comes from the address of the file, not from the text of the link, which is 附件1.doc.
  expect(saved.suggestedFilename()).toBe('1.doc')
})
