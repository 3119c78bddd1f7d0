// Saves screenshots of the app's pages in the folder `shots`:
// npm run shots [-- [area] [text in the route] [--large] [--type 200] [--empty] [--failed]]
// --large: on a large phone. --type 200: with texts of twice the size, as a phone can be set.
// --empty: the services return no data. --failed: the services cannot be reached.
import type { PageVisit } from '../tests/visits'
import { Buffer } from 'node:buffer'
import { parseArgs } from 'node:util'
import { areaNames, buildApp, enterArea } from './areas'
import { enlargeType, launchBrowser, phoneContext, phones, photograph } from './browser'
import '../proto/compile'

const flag = { type: 'boolean' } as const
const { values: flags, positionals } = parseArgs({
  options: { large: flag, type: { type: 'string' }, empty: flag, failed: flag },
  allowPositionals: true,
})
const area = areaNames.includes(positionals[0]!) ? positionals.shift() : undefined
const [wanted = ''] = positionals

// The platform must format times in the time zone of the simulated phone.
process.env.TZ = phoneContext.timezoneId
if (area)
  await enterArea(area)
await buildApp()
const { serve } = await import('./server')
const { makeVisit, visitsOf } = await import('../tests/visits')

const { url, platform, close } = await serve({ built: true })
platform.options.log = () => {}
const browser = await launchBrowser()

/** The response for `--empty`: an empty message with status 0, in the text mode of gRPC-Web. */
const nothing = Buffer.from('\0\0\0\0\0\x80\0\0\0\x0Fgrpc-status:0\r\n', 'latin1').toString('base64')

async function shoot(path: string, visit: PageVisit) {
  const context = await browser.newContext({
    ...phoneContext,
    viewport: flags.large ? phones.large : phones.small,
    baseURL: url,
  })
  context.setDefaultTimeout(20_000)
  try {
    const page = await context.newPage()
    if (flags.type)
      await enlargeType(page, Number(flags.type))
    await makeVisit(page, visit, async () => {
      // For `--empty` and `--failed`, change the replies of all services. Leave out sign-in, because without it the
      // page would not open.
      if (flags.empty || flags.failed) {
        await page.route(/\/tavlo\.(?!oauth)/, call =>
          flags.failed ? call.abort() : call.fulfill({ contentType: 'application/grpc-web-text', body: nothing }))
      }
    })
    await photograph(page, path)
    console.log(path)
  }
  catch (error) {
    console.error(`No picture of ${visit.route}: ${error}`)
    process.exitCode = 1
  }
  await context.close()
}

const suffix = Object.entries(flags).map(([name, value]) => value === true ? `-${name}` : `-${name}${value}`).join('')
const todo: Parameters<typeof shoot>[] = []
for (const name of area ? [area] : areaNames) {
  const visits = await visitsOf(name)
  const named = visits.map(visit => [visit.route.split('/').slice(2).join('-'), visit] as const)
  if (name === 'shell') {
    named.push(
      ...platform.accounts
        .filter(({ userName }) => userName)
        .map(({ userName }) => [`index-${userName}`, { route: '/pages/index', as: userName }] as const),
    )
  }
  for (const [file, visit] of named.filter(([, { route }]) => route.includes(wanted)))
    todo.push([`shots/${name}/${file}${suffix}.png`, visit])
}
if (!todo.length) {
  console.error(`No route contains "${wanted}". The areas: ${areaNames.join(', ')}.`)
  process.exitCode = 1
}

await Promise.all(Array.from({ length: area ? 2 : 4 }, async () => {
  for (let shot = todo.shift(); shot; shot = todo.shift())
    await shoot(...shot)
}))

await browser.close()
await close()
