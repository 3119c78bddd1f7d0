import antfu from '@antfu/eslint-config'

// The shared rules need it; Node has it from version 21 on.
Object.groupBy ??= (items, keyOf) => {
  const groups = {}
  for (const item of items)
    (groups[keyOf(item)] ??= []).push(item)
  return groups
}

/** Each part of the house imports only from the parts below it. */
function mayNotImport(files, folders) {
  const aliases = folders.map(folder => `@${folder}/*`)
  const paths = folders.map(folder => `**/../${folder}/**`)
  return {
    files,
    rules: {
      'no-restricted-imports': ['error', {
        patterns: [{ group: [...aliases, ...paths], message: 'This part of the house does not know that one.' }],
      }],
    },
  }
}

export default antfu(
  {
    vue: true,
    typescript: true,
    ignores: ['proto/gen', 'dist', 'components.d.ts', 'shots', '**/*.md'],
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
    },
  },
  mayNotImport(['kit/**'], ['app', 'packages', 'proto', 'codes', 'platform']),
  mayNotImport(['proto/**'], ['app', 'packages', 'kit', 'platform']),
  mayNotImport(['platform/**'], ['app', 'packages', 'kit']),
  mayNotImport(['packages/**'], ['app', 'platform']),
  mayNotImport(['app/**'], ['platform']),
)
