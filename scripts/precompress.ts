import { readdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress } from 'node:zlib'

/**
 * Adds a Brotli copy of each script and style to a build. Brotli files are a seventh smaller than gzip files, but the
 * server would take too long to create them at each request.
 */
export async function precompress(build: string) {
  const folder = join(build, 'assets')
  const files = (await readdir(folder)).filter(name => /\.(?:js|css)$/.test(name)).map(name => join(folder, name))
  await Promise.all(
    files.map(async file => writeFile(`${file}.br`, await promisify(brotliCompress)(await readFile(file)))),
  )
}
