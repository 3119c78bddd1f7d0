import type { Connect, Plugin } from 'vite'
import { readFileSync } from 'node:fs'
import process from 'node:process'
import { COUNTY, pilotVillages } from '@platform/county'
import { createPlatform } from '@platform/index'
import { createServer, preview } from 'vite'

interface Options {
  /** Serves the built app instead of compiling it on request. */
  built?: boolean
  /** 0 takes any free port. */
  port?: number
  /** Reloads the app in the browser when a source file changes. */
  watch?: boolean
}

/** Serves the app and the development platform at one address of this machine. */
export async function serve({ built = false, port = 0, watch = false }: Options = {}) {
  const platform = createPlatform()

  /** The deployment's settings, with those of the development platform and its stand-ins for the phone behind them. */
  const settings: Connect.NextHandleFunction = (request, response, next) => {
    if (request.url?.split('?')[0] !== '/settings.js')
      return next()
    const { clientId, clientSecret } = platform.options
    // Web pages of others lie under this machine's other name: a site of its own, as it is for a deployment.
    const otherSite = `http://${request.headers.host!.replace(/^[^:]+/, name => name === 'localhost' ? '127.0.0.1' : 'localhost')}/outside`
    const own = {
      oauthClientId: clientId,
      oauthClientSecret: clientSecret,
      countyCode: COUNTY,
      keyCareVillageCode: pilotVillages[0]!.code,
      defaultVillage: pilotVillages[0],
      inviteCode: '/outside/invite-code.svg',
      mapHost: '/outside/amap',
      mapKey: 'development',
      routeSite: otherSite,
      villageMapHost: otherSite,
      hotline: '0990-1234567',
    }
    const people = [
      { name: '周明远', tel: '0990-1234501', address: '柳湾村党群服务中心一楼' },
      { name: '林秀兰', tel: '0990-1234502', address: '柳湾村卫生所' },
    ]
    response.setHeader('Content-Type', 'text/javascript; charset=utf-8')
    response.end([
      readFileSync('public/settings.js', 'utf8'),
      `Object.assign(window.qeltiaSettings, ${JSON.stringify(own)})`,
      `${JSON.stringify(people)}.forEach((person, index) => Object.assign(window.qeltiaSettings.contacts[index], person))`,
      readFileSync('platform/outside/phone-services.js', 'utf8'),
    ].join(';\n'))
  }

  const mount: Plugin = {
    name: 'platform',
    configureServer: server => void server.middlewares.use(settings).use(platform.handle),
    configurePreviewServer: server => void server.middlewares.use(settings).use(platform.handle),
  }
  const options = { host: '127.0.0.1', port, strictPort: port !== 0 }
  const server = built
    // DIST names another build than the usual one.
    ? await preview({ plugins: [mount], preview: options, build: { outDir: process.env.DIST || 'dist' }, logLevel: 'error' })
    : await (await createServer({ plugins: [mount], server: watch ? options : { ...options, hmr: false, watch: null }, logLevel: 'warn' })).listen()
  const url = server.resolvedUrls!.local[0]!
  return { url, platform, close: () => server.close() }
}
