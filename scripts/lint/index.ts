import type { Linter } from 'eslint'
import { join } from 'node:path'
import { findPages } from '../../kit/build/page-routes'
import { importDirection } from './import-direction'
import { builtRoute, knownRoute } from './known-route'
import { themeTokens } from './theme-tokens'

/**
 * The project's own lint rules. The routes are passed as an option, so that ESLint's cache becomes invalid when a page
 * is added or removed.
 */
export function houseRules(
  routes = findPages(join(import.meta.dirname, '../..')).map(([route]) => route),
): Linter.Config[] {
  return [
    {
      files: ['{app,kit,packages,platform,proto}/**/*.{ts,vue}'],
      plugins: {
        house: {
          rules: {
            'import-direction': importDirection,
            'known-route': knownRoute,
            'built-route': builtRoute,
            'theme-tokens': themeTokens,
          },
        },
      },
      rules: { 'house/import-direction': 'error' },
    },
    {
      files: ['{app,packages}/**/*.{ts,vue}'],
      ignores: ['**/*.test.ts'],
      rules: { 'house/known-route': ['error', routes], 'house/built-route': ['warn', routes] },
    },
    { files: ['{app,kit,packages}/**/*.vue'], rules: { 'house/theme-tokens': 'error' } },
  ]
}
