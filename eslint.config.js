import antfu from '@antfu/eslint-config'
import { tsImport } from 'tsx/esm/api'

const { houseRules } = await tsImport('./scripts/lint/index.ts', import.meta.url)

// The shared rules need it; Node has it from version 21 on.
Object.groupBy ??= (items, keyOf) => {
  const groups = {}
  for (const item of items)
    (groups[keyOf(item)] ??= []).push(item)
  return groups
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
      // Installers publish their service clients as live exports.
      'import/no-mutable-exports': 'off',
      // Engines compile a literal once; it reads best where it is used.
      'e18e/prefer-static-regex': 'off',
      // Its repair takes a call for a constant: random values would come out all the same.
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
      }],
      'no-restricted-properties': ['error', { property: 'checkVisibility', message: 'Old phones do not have it.' }],
    },
  },
  {
    files: ['tests/**'],
    rules: {
      'no-restricted-properties': ['error', { property: 'waitForTimeout', message: 'On a busy machine the app is later: wait for what the user sees. `elapse` comes before a look at what must not have happened.' }],
    },
  },
  {
    files: ['{app,kit,packages}/**/*.vue'],
    rules: {
      'vue/enforce-style-attribute': ['error', { allow: ['scoped'] }],
      // Every template knows these without an import, but some packages have others of the same name: which one is meant must be written.
      'vue/no-undef-properties': ['error', { ignores: ['/^(?!(?:formatValue|moneyFormat)$)/'] }],
    },
  },
  ...houseRules(),
)
