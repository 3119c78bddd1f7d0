import type { Platform } from '@platform/index'
import type { Plugin, PreviewServer, ViteDevServer } from 'vite'
import { existsSync, readFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import process from 'node:process'
import { gzipSync } from 'node:zlib'
import { createPlatform } from '@platform/index'
import { settingsScript } from '@platform/settings'
import { dropSockets } from '@platform/sockets'
import { createServer, preview } from 'vite'
import { trialBuild } from './areas'

interface Options {
  /** The platform at an origin of its own, as for a deployment. */
  apart?: boolean
  /** Serves the built app instead of compiling it on request. */
  built?: boolean
  /** 0 takes any free port. */
  port?: number
  /** Reloads the app in the browser when a source file changes. */
  watch?: boolean
}

/** This machine's other name, with which a browser sees another origin. */
const otherNameOf = (host: string) => host.replace('127.0.0.1', 'localhost')

/** Answers only under that name, and allows other origins and the app itself no more than docs/nginx.conf does. Outside services and the page behind a shared link stay where they are. */
function beApart({ handle }: Platform): Platform['handle'] {
  const nginx = readFileSync('docs/nginx.conf', 'utf8')
  const headers = [...nginx.matchAll(/add_header (Access-Control-\S+) "?([^"\n]+?)"? always;/g)]
  const [, policy] = /Content-Security-Policy "(.+)"/.exec(nginx)!
  return async (request, response, next) => {
    const { host, origin } = request.headers
    if (/^\/(?:outside|xccs)\//.test(request.url!))
      return handle(request, response, next)
    if (!host!.startsWith('localhost')) {
      // Here the platform has no HTTPS.
      response.setHeader('Content-Security-Policy', policy!.replaceAll('https:', `https: http://${otherNameOf(host!)}`))
      return next()
    }
    for (const [, name, value] of headers)
      response.setHeader(name!, value!.replace('$qeltia_origin', origin ?? ''))
    return request.method === 'OPTIONS' ? void response.writeHead(204).end() : handle(request, response, next)
  }
}

/** Serves the app and the development platform at one address of this machine. */
export async function serve({ apart = false, built = false, port = 0, watch = false }: Options = {}) {
  const platform = createPlatform()

  function mountOn({ middlewares, httpServer }: PreviewServer | ViteDevServer) {
    httpServer!.on('upgrade', platform.upgrade)
    // LINE=300 makes it a slow line: every answer comes so many ms later, the app's own files too.
    middlewares.use((_request, _response, next) => setTimeout(next, Number(process.env.LINE ?? 0)))
    // As a deployment serves them: their names change with their content.
    middlewares.use('/assets', ({ url = '', headers }, response, next) => {
      response.setHeader('Cache-Control', 'max-age=31536000, immutable')
      const compressed = join(trialBuild(), 'assets', `${basename(url)}.br`)
      if (!headers['accept-encoding']?.includes('br') || !existsSync(compressed))
        return next()
      response.writeHead(200, { 'Content-Encoding': 'br', 'Content-Type': url.endsWith('.css') ? 'text/css' : 'text/javascript' })
      response.end(readFileSync(compressed))
    })
    middlewares.use(apart ? beApart(platform) : platform.handle).use('/settings.js', (request, response) => {
      const { host = '' } = request.headers
      response.writeHead(200, { 'Content-Encoding': 'gzip', 'Content-Type': 'text/javascript; charset=utf-8' })
      response.end(gzipSync(`${readFileSync('docs/settings.js', 'utf8')};\n${settingsScript(host, apart ? `http://${otherNameOf(host)}` : undefined)}`))
    })
  }

  const mount: Plugin = { name: 'platform', configureServer: mountOn, configurePreviewServer: mountOn }
  const options = { host: '127.0.0.1', port, strictPort: port !== 0 }
  const server = built
    ? await preview({ configFile: false, plugins: [mount], preview: { ...options, cors: false }, build: { outDir: trialBuild() }, logLevel: 'error' })
    : await (await createServer({ plugins: [mount], server: watch ? options : { ...options, hmr: false, watch: null }, logLevel: 'warn' })).listen()
  return {
    url: server.resolvedUrls!.local[0]!,
    platform,
    close() {
      dropSockets()
      return server.close()
    },
  }
}
