/** Compiles the schemas (proto/<package>/*.proto) into proto/gen: `npx tsx proto/compile.ts`. */
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'

const root = import.meta.dirname
const out = join(root, 'gen')
const stamp = join(out, '.stamp')

function filesIn(folder: string): string[] {
  return existsSync(folder)
    ? readdirSync(folder, { recursive: true, encoding: 'utf8' })
        .map(file => file.replaceAll('\\', '/'))
        .sort()
    : []
}

/** A hash of everything that the output depends on: the schemas and the compiler. */
function fingerprint(): string {
  const hash = createHash('sha1')
  for (const file of filesIn(root).filter(file => /\.proto$|^compile.*\.ts$/.test(file)))
    hash.update(file).update(readFileSync(join(root, file)))
  return hash.digest('hex')
}

const holds = (path: string, text: string) => existsSync(path) && readFileSync(path, 'utf8') === text

/** Writes a file by renaming a temporary one, so that another process never reads half of it. */
function write(path: string, text: string) {
  const draft = `${path}.${process.pid}.tmp`
  mkdirSync(dirname(path), { recursive: true })
  writeFileSync(draft, text)
  renameSync(draft, path)
}

async function compile() {
  const { generate } = await import('./compiler/generate')
  const { readSchemas } = await import('./compiler/schemas')
  const files = generate(readSchemas(root))
  for (const old of filesIn(out)) {
    if (old.endsWith('.ts') && !files.has(old))
      rmSync(join(out, old), { force: true })
  }
  for (const [file, text] of files) {
    const path = join(out, file)
    // Unchanged files keep their modification date, so that editors and the development server don't reload them.
    if (!holds(path, text))
      write(path, text)
  }
}

try {
  // Compile until the output belongs to the current schemas. A schema may change during a compilation.
  for (let now = fingerprint(); !holds(stamp, now); now = fingerprint()) {
    await compile()
    write(stamp, now)
  }
}
catch (error) {
  console.error(`The schemas do not compile:\n${(error as Error).message}`)
  process.exit(1)
}
