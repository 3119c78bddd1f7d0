import type { ParserOptions, Plugin } from 'vite'
import { relative } from 'node:path'
import { parseSync, Visitor } from 'vite'

const names = new Set(['log', 'logError'])

interface Insertion { offset: number, text: string }

/**
 * Adds the source position to each call of `log` and `logError`, so that it appears in the log: `log('x')` becomes
 * `log.call('app/a.vue:6', 'x')`.
 */
export function logSource(): Plugin {
  let root = ''
  return {
    name: 'log-source',
    enforce: 'pre',
    configResolved: (config) => { root = config.root },
    transform: {
      filter: { id: /\.(?:ts|vue)$/, code: /\blog(?:Error)?\b[^'"]+['"](?:@kit|\.|(?:\.\.\/)*\.\.)\/log['"]/ },
      handler: (code, id) => ({ code: addSources(code, relative(root, id).replaceAll('\\', '/')), map: null }),
    },
  }
}

/** Inserts the source positions. Adds no lines, so that line numbers stay right without a source map. */
export function addSources(code: string, path: string) {
  const insertions = scriptsOf(code, path).flatMap(script =>
    findCalls(script.code, script.lang).map(({ offset, text }) => {
      const line = code.slice(0, script.start + offset).split('\n').length
      return { offset: script.start + offset, text: text.replace('@', `'${path}:${line}'`) }
    }))
  return insertions
    .sort((a, b) => b.offset - a.offset)
    .reduce((result, { offset, text }) => result.slice(0, offset) + text + result.slice(offset), code)
}

function scriptsOf(code: string, path: string) {
  if (!path.endsWith('.vue'))
    return [{ code, start: 0, lang: 'ts' as const }]
  return Array.from(code.matchAll(/^<script\b([^>]*)>(.*?)^<\/script>/gms), block => ({
    code: block[2]!,
    start: block.index + block[0].indexOf('>') + 1,
    lang: block[1]!.includes('ts') ? 'ts' as const : 'js' as const,
  }))
}

function findCalls(code: string, lang: ParserOptions['lang']) {
  const found: Insertion[] = []
  const { program } = parseSync(`script.${lang}`, code, { lang, sourceType: 'module' })
  new Visitor({
    CallExpression({ callee, arguments: args }) {
      if (callee.type === 'Identifier' && names.has(callee.name)) {
        found.push(
          { offset: callee.end, text: '.call' },
          { offset: code.indexOf('(', callee.end) + 1, text: args.length ? '@, ' : '@' },
        )
      }
      // The function may be passed without a call: `.catch(logError)` becomes `.catch(logError.bind('app/a.vue:9'))`.
      for (const arg of args) {
        if (arg.type === 'Identifier' && names.has(arg.name))
          found.push({ offset: arg.end, text: '.bind(@)' })
      }
    },
  }).visit(program)
  return found
}
