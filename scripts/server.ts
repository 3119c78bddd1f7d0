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
  /** Serves the platform at another origin than the app, as in a deployment. */
  apart?: boolean
  /** Serves the built app instead of compiling it on request. */
  built?: boolean
  /** 0 picks any free port. */
  port?: number
  /** Reloads the app in the browser when a source file changes. */
  watch?: boolean
}

/** Replaces `127.0.0.1` by `localhost`: the same server, but for a browser a different origin. */
const otherNameOf = (host: string) => host.replace('127.0.0.1', 'localhost')

/**
 * Serves the platform only at `localhost`, and the app at `127.0.0.1`. Responses have the CORS headers and the
 * Content-Security-Policy of docs/nginx.conf, so that tests fail if these block something. The simulated external
 * services (/outside) and shared links (/xccs) work at both hosts.
 */
function serveApart({ handle }: Platform): Platform['handle'] {
  const nginx = readFileSync('docs/nginx.conf', 'utf8')
  const headers = [...nginx.matchAll(/add_header (Access-Control-\S+) "?([^"\n]+?)"? always;/g)]
  const [, policy] = /Content-Security-Policy "(.+)"/.exec(nginx)!
  return async (request, response, next) => {
    const { host, origin } = request.headers
    if (/^\/(?:outside|xccs)\//.test(request.url!))
      return handle(request, response, next)
    if (!host!.startsWith('localhost')) {
      // Allow the platform's address, which has no HTTPS here.
      response.setHeader('Content-Security-Policy', policy!.replaceAll('https:', `https: http://${otherNameOf(host!)}`))
      return next()
    }
    for (const [, name, value] of headers)
      response.setHeader(name!, value!.replace('$qeltia_origin', origin ?? ''))
    return request.method === 'OPTIONS' ? void response.writeHead(204).end() : handle(request, response, next)
  }
}

/** Serves the app and the development platform on one port of this machine. */
export async function serve({ apart = false, built = false, port = 0, watch = false }: Options = {}) {
  const platform = createPlatform()

  function mountOn({ middlewares, httpServer }: PreviewServer | ViteDevServer) {
    httpServer!.on('upgrade', platform.upgrade)
    // `LINE=300 npm start` simulates a slow connection: every response, also of the app's files, is delayed by 300 ms.
    middlewares.use((_request, _response, next) => setTimeout(next, Number(process.env.LINE ?? 0)))
    // The same cache headers as in a deployment: file names contain a hash of the content, so the files never change.
    middlewares.use('/assets', ({ url = '', headers }, response, next) => {
      response.setHeader('Cache-Control', 'max-age=31536000, immutable')
      const compressed = join(trialBuild(), 'assets', `${basename(url)}.br`)
      if (!headers['accept-encoding']?.includes('br') || !existsSync(compressed))
        return next()
      response.writeHead(200, {
        'Content-Encoding': 'br',
        'Content-Type': url.endsWith('.css') ? 'text/css' : 'text/javascript',
      })
      response.end(readFileSync(compressed))
    })
    middlewares.use(apart ? serveApart(platform) : platform.handle).use('/settings.js', (request, response) => {
      const { host = '' } = request.headers
      response.writeHead(200, { 'Content-Encoding': 'gzip', 'Content-Type': 'text/javascript; charset=utf-8' })
      const blank = readFileSync('docs/settings.js', 'utf8')
      const script = settingsScript(host, apart ? `http://${otherNameOf(host)}` : undefined)
      response.end(gzipSync(`${blank};\n${script}`))
    })
  }

  const mount: Plugin = { name: 'platform', configureServer: mountOn, configurePreviewServer: mountOn }
  const options = { host: '127.0.0.1', port, strictPort: port !== 0 }
  const server = built
    ? await preview({
        configFile: false,
        plugins: [mount],
        preview: { ...options, cors: false },
        build: { outDir: trialBuild() },
        logLevel: 'error',
      })
    : await createServer({
        plugins: [mount],
        server: watch ? options : { ...options, hmr: false, watch: null },
        logLevel: 'warn',
      }).then(vite => vite.listen())
  return {
    url: server.resolvedUrls!.local[0]!,
    platform,
    close() {
      dropSockets()
      return server.close()
    },
  }
}
