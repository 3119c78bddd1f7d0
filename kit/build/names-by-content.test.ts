// @vitest-environment node
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from 'vite'
import { expect, it } from 'vitest'
import { namesByContent } from './names-by-content'

it('renames a changed file and its static importers, but not the files that import it on demand', async () => {
  const root = mkdtempSync(join(tmpdir(), 'names-'))
  const files = {
    'index.html': '<body><script type="module" src="/start.js"></script></body>',
    'start.js': 'document.body.onclick = () => Promise.all([import("./page"), import("./other")])',
    'page.js': 'import { words } from "./words"; import "./page.css"; console.log("page", words())',
    'page.css': 'p { color: red }',
    'other.js': 'import { words } from "./words"; console.log("other", words())',
    'words.js': 'export const words = () => document.title',
  }
  // Writes all files again, so changes do not add up: each release differs from the first one only
  // by its own `changes`.
  async function release(changes: Partial<typeof files> = {}) {
    for (const [name, content] of Object.entries({ ...files, ...changes }))
      writeFileSync(join(root, name), content!)
    await build({ root, configFile: false, logLevel: 'error', plugins: [namesByContent()] })
    const names = readdirSync(join(root, 'dist/assets'))
    // The page must mention each built file, even those loaded on demand. Both lists are sorted
    // because their orders may differ.
    expect(readFileSync(join(root, 'dist/index.html'), 'utf8').match(/[^> ]+\.(?:js|css)(?=[ <])/g)!.toSorted()).toEqual(names.toSorted())
    return names
  }

  try {
    const before = await release()
    // Keeps the names that the first release did not have, and cuts the hash: a dash and eight
    // characters before the extension.
    const renamed = async (changes: object) => (await release(changes)).filter(name => !before.includes(name)).map(name => name.replace(/-.{8}(?=\.)/, ''))
    expect(await renamed({ 'page.js': files['page.js'].replace('"page"', '"new page"') })).toEqual(['page.js'])
    expect(await renamed({ 'page.css': 'p { color: blue }' })).toEqual(['page.css'])
    // Both pages import `words.js` statically, so its new name changes their content and thus
    // their names. `start.js` reaches them only through `import()` and keeps its name.
    expect((await renamed({ 'words.js': 'export const words = () => document.URL' })).toSorted()).toEqual(['other.js', 'page.js', 'words.js'])
  }
  finally {
    rmSync(root, { recursive: true })
  }
})
