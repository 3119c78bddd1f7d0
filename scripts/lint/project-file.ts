import type { Rule } from 'eslint'
import { relative, sep } from 'node:path'

/** The linted file's path from the project's root. */
export const fileOf = ({ cwd, filename }: Rule.RuleContext) => relative(cwd, filename).split(sep).join('/')
