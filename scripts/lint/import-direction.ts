import type { Rule } from 'eslint'
import { posix } from 'node:path'
import { fileOf } from './project-file'

/** The folders that each top folder may import from, besides itself. */
const below: Record<string, string[]> = {
  app: ['packages', 'kit', 'proto'],
  packages: ['kit', 'proto'],
  kit: [],
  proto: [],
  platform: ['proto'],
}
/** The packages in order, such as "core" for packages/tavlo-core-app. Each may import only from those before it. */
const packages = ['core', 'dist', 'file', 'oauth', 'nb', 'tddp', 'xyloan', 'xccs', 'ykt', 'jyxc']
const parts = [...Object.keys(below), 'scripts', 'tests']

/** Pages that may import parts of other areas. The root page shows either the home screen or the visitor's screen. */
const embeds: Record<string, string[]> = {
  'app/pages/index.vue': ['app/pages/root', 'app/pages/home', 'app/pages/visitor'],
}

/**
 * Returns the area that a file belongs to: "app/pages/shop" for app/pages/shop/list.vue, "packages/tavlo-nb-app" for
 * that package's pages and views. Undefined for other files.
 */
function areaOf(path: string) {
  return /^(app\/pages\/[^/]+)\/|^(packages\/[^/]+)\/(?:pages|views)(?:\/|$)/.exec(path)?.slice(1).find(Boolean)
}

function resolve(source: string, file: string) {
  if (source.startsWith('.'))
    return posix.join(posix.dirname(file), source)
  if (/^[@/]/.test(source))
    return posix.normalize(source.slice(1).replace(/^codes\//, 'proto/'))
}

const rankOf = (path: string) => packages.indexOf(/^packages\/tavlo-(\w+)-app(?:\/|$)/.exec(path)?.[1] ?? '')

/** Returns why `file` may not import `source`, or undefined if it may. */
function objection(file: string, source: string, isLazy = false) {
  const target = resolve(source, file) ?? ''
  const [from, to] = [file, target].map(path => path.split('/')[0]!) as [string, string]
  if (from !== to && parts.includes(to) && !below[from]?.includes(to))
    return `${from} does not know ${to}.`
  if (rankOf(file) >= 0 && rankOf(target) > rankOf(file))
    return `The package ${packages[rankOf(file)]} knows only ${packages.slice(0, rankOf(file)).join(', ') || 'itself'}.`
  const room = /^(kit\/(?:charts|data|device|files|forms|messages|pages))\/./.exec(target)?.[1]
  if (room && ['app', 'packages'].includes(from!) && !isLazy)
    return `What a page may use of ${room} is in its index.`
  const area = areaOf(target)
  if (area && !file.startsWith(`${area}/`) && file !== `${area}.vue` && !embeds[file]?.includes(area))
    return `This belongs to the pages of ${area}. What two areas use goes to the kit, or to the package that owns its service.`
}

export const importDirection: Rule.RuleModule = {
  create(context) {
    const { sourceCode } = context
    const file = fileOf(context)

    function check(source: string, start: number, isLazy = false) {
      const message = objection(file, source, isLazy)
      if (message)
        context.report({ loc: sourceCode.getLocFromIndex(start), message })
    }

    const imports = 'ImportDeclaration, ExportNamedDeclaration, ExportAllDeclaration, ImportExpression, TSImportType'
    return {
      [`:matches(${imports}) > .source`]: (node: Rule.Node) => {
        // Remove the quotes or backticks. A path such as `../loan/${name}.vue` can be checked too, because the rule
        // looks only at its first folders.
        check(sourceCode.getText(node).slice(1, -1), node.range![0], node.parent!.type === 'ImportExpression')
      },
      Program: () => {
        for (const style of sourceCode.text.matchAll(/^(?:<style [^>]*src=|@import )["']([^"']+)/gm))
          check(style[1]!, style.index)
      },
    }
  },
}
