import type { Plugin } from 'vite'
import { Buffer } from 'node:buffer'
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** Vant carries its icon font inside its style. As a file of its own it does not hold up the first page. Its second source is a foreign host, and goes. */
export function iconFont(): Plugin {
  let folder = ''
  return {
    name: 'icon-font',
    enforce: 'pre',
    configResolved: (config) => { folder = config.cacheDir },
    transform: {
      filter: { id: /vant\/es\/icon\/index\.css$/ },
      handler: code => code.replace(/url\(data:font\/woff2;[^,]*,([^)]+)\)[^}]*/, (_, font) => {
        const file = join(folder, 'icons.woff2')
        mkdirSync(folder, { recursive: true })
        writeFileSync(file, Buffer.from(font, 'base64'))
        return `url(${file})`
      }),
    },
  }
}
