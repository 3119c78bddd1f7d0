import type { Rule } from 'eslint'
import type { CallExpression, Node } from 'estree'
import { resolveAddress } from '../../kit/pages/address'
import { appRoute } from '../../packages/tavlo-core-app/app-route'
import { fileOf } from './project-file'

/** Stands for the parts of a route that are known only at run time. */
const ANY = '*'

function looksLikeRoute(text: string) {
  return /^(?:\/?(?:pages|views|packages)\/|tavlo-\w+-app\/|(?:\.\.?\/)+(?!static\/))[^.]+$/.test(text)
}
function isCallOf(node: Node, name: string): node is CallExpression {
  return node.type === 'CallExpression' && node.callee.type === 'Identifier' && node.callee.name === name
}

interface Link {
  node: Rule.Node
  route: string
  exists: boolean
  /** The call `notBuilt(…)` around the link, if there is one. It marks a link whose page does not exist yet. */
  mark?: CallExpression
}

/**
 * Creates a rule that calls `judge` for each link: a string that looks like a route or is passed to a function such as
 * `pages.open`. The rule's option is the list of all routes.
 */
function linkRule(judge: (link: Link, context: Rule.RuleContext) => void): Rule.RuleModule {
  return {
    meta: { schema: [{ type: 'array' }], fixable: 'code' },
    create(context) {
      const { sourceCode } = context
      const routes: string[] = context.options[0]
      const from = `/${fileOf(context).replace(/^app\//, '')}`
      const constants = new Map(sourceCode.ast.body
        .map(node => node.type === 'ExportNamedDeclaration' ? node.declaration : node)
        .flatMap(node => node?.type === 'VariableDeclaration' && node.kind === 'const' ? node.declarations : [])
        .map(({ id, init }) => [sourceCode.getText(id), init]))

      function textOf(node?: Node | null): string {
        if (node && 'value' in node && typeof node.value === 'string')
          return node.value
        if (node?.type === 'TemplateLiteral') {
          return node.quasis
            .map(({ value }, at) => (at ? textOf(node.expressions[at - 1]) : '') + value.cooked)
            .join('')
        }
        if (node && isCallOf(node, 'appRoute'))
          return appRoute(textOf(node.arguments[0]))
        return node?.type === 'Identifier' ? textOf(constants.get(node.name)) : ANY
      }

      function check(node: Rule.Node) {
        const parent = node.parent!
        const path = textOf(node).split('?')[0]!
        const isOpened = parent.type === 'CallExpression'
          && parent.arguments[0] === node
          && /^(?:pages\.(?:open|ask|replace|finish|relaunch|tab)|appRoute|notBuilt)$/.test(sourceCode.getText(parent.callee))
        if (
          /Import|Export/.test(parent.type)
          || path.startsWith(ANY)
          || !(isOpened || (node.type !== 'Identifier' && looksLikeRoute(path)))
        ) {
          return
        }
        // `pages.open` cannot open an address such as "tavlo-nb-app/pages/index": `appRoute` must turn it into a route
        // first. So accept it in `appRoute(…)`, and in tables of links, whose addresses are passed to `appRoute` later.
        const isNamedByPackage = isCallOf(parent, 'appRoute')
          || (path.startsWith('tavlo-') && !(isOpened && !isCallOf(parent, 'notBuilt')))
        const { route } = resolveAddress(isNamedByPackage ? appRoute(path) : path, {}, from)
        // A constant may also be the start of several routes, such as "/pages/shop". Accept it here: the whole routes
        // are checked where the constant is used.
        const below = parent.type === 'VariableDeclarator' ? '(/.+)?' : ''
        const pattern = new RegExp(`^${route.replace(/[^\w/*]/g, '\\$&').replaceAll(ANY, '.*')}${below}$`)
        const exists = routes.some(known => pattern.test(known))
        // Skip a constant with the route of a single page: it has already been checked where it is defined.
        if (node.type === 'Identifier' && !routes.some(known => known.startsWith(`${route}/`)))
          return
        const mark = [parent, parent.parent!].find(call => isCallOf(call, 'notBuilt')) as CallExpression | undefined
        judge({ node, route, exists, mark }, context)
      }

      const visitor = { 'Literal, TemplateLiteral, VLiteral, CallExpression > Identifier.arguments': check }
      return sourceCode.parserServices.defineTemplateBodyVisitor?.(visitor, visitor) ?? visitor
    },
  }
}

export const knownRoute = linkRule(({ node, route, exists, mark }, context) => {
  if (!exists && !mark) {
    context.report({
      node,
      message: `No page has the route ${route}. A link that is meant to say "功能开发中" is written notBuilt(route).`,
    })
  }
})

export const builtRoute = linkRule(({ route, exists, mark }, context) => {
  if (exists && mark) {
    context.report({
      node: mark,
      message: `${route} is built.`,
      fix: fixer => fixer.replaceText(mark, context.sourceCode.getText(mark.arguments[0])),
    })
  }
})
