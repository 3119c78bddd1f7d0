import type { FileKind } from '../../files'
import { loanFile } from '@codes/xyloan'

/** The kinds of documents in a group: "00" application, "01" assets, "02" reviews and drawdowns, "03" surveys. */
export function kindsOf(group: string): FileKind[] {
  return Object.values(loanFile).filter(kind => kind.category.startsWith(`IFTC_${group}_`))
}
