import type { Rule } from 'eslint'

/**
 * The token for each font size in px, rounded up: 15 px gets `m`, which is 16 px. The rule ignores sizes that are not
 * listed here, which are for icons and the like.
 */
const fonts: Record<string, string> = {
  12: 's',
  13: 's',
  14: 's',
  15: 'm',
  16: 'm',
  17: 'l',
  18: 'l',
  19: 'xl',
  20: 'xl',
  21: 'xl',
  22: 'xl',
  28: 'xxl',
}
const spaces: Record<string, string> = { 4: 'xs', 8: 's', 12: 'm', 16: 'l', 24: 'xl' }

/**
 * Requires the tokens of kit/theme.css for font sizes and spacings, so that a size can be changed for all pages in one
 * place. `eslint --fix` inserts the tokens.
 */
export const themeTokens: Rule.RuleModule = {
  meta: { type: 'suggestion', fixable: 'code', schema: [], messages: { token: 'Use {{token}} of kit/theme.css.' } },
  create: context => ({
    Program() {
      const { sourceCode } = context
      const styles = sourceCode.text.search(/^<style/m)
      const declarations = sourceCode.text.matchAll(/(font-size|gap|(?:margin|padding)[\w-]*): [^;\n]+/g)
      for (const { 0: declaration, 1: property, index } of declarations) {
        if (styles < 0 || index < styles)
          continue
        const [kind, names] = property === 'font-size' ? ['font', fonts] : ['space', spaces]
        for (const size of declaration.matchAll(/(?<= )(\d+)px/g)) {
          if (!names[size[1]!])
            continue
          const token = `var(--${kind}-${names[size[1]!]})`
          const from = index + size.index
          context.report({
            loc: sourceCode.getLocFromIndex(from),
            messageId: 'token',
            data: { token },
            fix: fixer => fixer.replaceTextRange([from, from + size[0].length], token),
          })
        }
      }
    },
  }),
}
