import { readdir, readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress } from 'node:zlib'

/** Adds a Brotli copy of each script and style to a build. They are a seventh smaller than with gzip, but compressing them at each request would take too long. */
export async function precompress(build: string) {
  const folder = join(build, 'assets')
  const files = (await readdir(folder)).filter(name => /\.(?:js|css)$/.test(name)).map(name => join(folder, name))
  await Promise.all(files.map(async file => writeFile(`${file}.br`, await promisify(brotliCompress)(await readFile(file)))))
}
