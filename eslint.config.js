import antfu from '@antfu/eslint-config'
import { tsImport } from 'tsx/esm/api'

const { houseRules } = await tsImport('./scripts/lint/index.ts', import.meta.url)

// The shared config calls `Object.groupBy`, which Node has only from version 21.
Object.groupBy ??= (items, keyOf) => {
  const groups = {}
  for (const item of items)
    (groups[keyOf(item)] ??= []).push(item)
  return groups
}

const lineLength = {
  code: 120,
  ignoreUrls: true,
  ignoreTemplateLiterals: true,
  ignoreRegExpLiterals: true,
  ignorePattern: '^ *(?:\\S+: |const \\w+ = )?\'[^\']+\',?$', // a text alone on its line
}

export default antfu(
  {
    vue: true,
    typescript: true,
    ignores: ['proto/gen', 'dist', 'android', 'ios', 'components.d.ts', 'shots', 'settings.js', '**/*.md'],
  },
  {
    rules: {
      'no-console': 'off',
      'antfu/no-top-level-await': 'off',
      'node/prefer-global/process': 'off',
      'node/prefer-global/buffer': 'off',
      // Feature packages export their service clients with `let`: they are created only when the package is installed.
      'import/no-mutable-exports': 'off',
      // JavaScript engines compile a regex literal only once, so it can stay where it is used.
      'e18e/prefer-static-regex': 'off',
      // The fix of this rule replaces `Array.from({ length }, random)` by `fill(random())`: all values would be equal.
      'e18e/prefer-array-fill': 'off',
    },
  },
  {
    files: ['{app,kit,packages,proto}/**'],
    ignores: ['kit/build/**', 'proto/compiler/**'],
    rules: {
      'no-restricted-syntax': ['error', {
        selector: 'Literal[regex.pattern=/[(][?]<[!=]/]',
        message: 'Safari before 16.4 cannot read a file with a lookbehind in it.',
      }, {
        selector: ':matches(Literal[value=/:(is|where|has)[(]|:not[(][^)]*[, >]/], TemplateElement[value.raw=/:(is|where|has)[(]|:not[(][^)]*[, >]/])',
        message: 'Chrome 84 does not know this selector. Instead of `:not(a, b)` write `:not(a):not(b)`.',
      }],
      'no-restricted-properties': ['error', { property: 'checkVisibility', message: 'Old phones do not have it.' }],
    },
  },
  {
    files: ['tests/**'],
    rules: {
      'no-restricted-properties': ['error', {
        property: 'waitForTimeout',
        message: 'A fixed time is too short on a busy machine: wait for what the user sees. Use `elapse` only before you check that something has not happened.',
      }],
    },
  },
  {
    files: ['{app,kit,packages}/**/*.vue'],
    rules: {
      'vue/enforce-style-attribute': ['error', { allow: ['scoped'] }],
      // Templates could use `formatValue` and `moneyFormat` without an import, but some packages export other functions
      // with these names. Require the import, so that the reader knows which function is meant.
      'vue/no-undef-properties': ['error', { ignores: ['/^(?!(?:formatValue|moneyFormat)$)/'] }],
    },
  },
  // Not for tests and seeds: their rows are easier to compare on one line.
  {
    files: ['{app,kit,packages,platform,proto,scripts}/**/*.ts'],
    ignores: ['**/*.test.ts', '**/*seeds.ts'],
    rules: { 'style/max-len': ['error', lineLength] },
  },
  {
    files: ['**/*.vue'],
    rules: {
      'vue/max-len': ['error', { ...lineLength, ignoreHTMLTextContents: true }],
      'vue/v-bind-style': ['error', 'shorthand', { sameNameShorthand: 'always' }],
      'vue/max-attributes-per-line': ['error', { singleline: { max: 99 }, multiline: { max: 1 } }],
    },
  },
  ...houseRules(),
)
