import { readdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress } from 'node:zlib'

/** Lays a Brotli copy beside each script and style of a build: a seventh smaller than gzip, but too slow to make on request. */
export async function precompress(build: string) {
  const folder = join(build, 'assets')
  const files = (await readdir(folder)).filter(name => /\.(?:js|css)$/.test(name)).map(name => join(folder, name))
  await Promise.all(files.map(async file => writeFile(`${file}.br`, await promisify(brotliCompress)(await readFile(file)))))
}
