import type { FileKind } from '../../files'
import { loanFile } from '@codes/xyloan'

/**
 * The kinds of documents in a group: for the application ("00"), assets ("01"), reviews and drawdowns ("02")
 * or surveys ("03").
 */
export function kindsOf(group: string): FileKind[] {
  return Object.values(loanFile).filter(kind => kind.category.startsWith(`IFTC_${group}_`))
}
