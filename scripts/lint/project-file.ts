import type { Rule } from 'eslint'
import { relative, sep } from 'node:path'

/** The path of the linted file, relative to the project's root. */
export const fileOf = ({ cwd, filename }: Rule.RuleContext) => relative(cwd, filename).split(sep).join('/')
