import type { Plugin } from 'vite'
import { Buffer } from 'node:buffer'
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/**
 * Vant embeds its icon font in its CSS. This plugin moves the font to a file of its own, which does not delay the first
 * page, and removes the font's second URL, which is on a foreign host.
 */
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
