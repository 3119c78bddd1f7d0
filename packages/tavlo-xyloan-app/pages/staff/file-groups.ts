import type { FileKind } from '../../files'
import { loanFile } from '@codes/xyloan'

/** The kinds of documents of the application ("00"), of assets ("01"), of reviews and drawdowns ("02") or of surveys ("03"). */
export const kindsOf = (group: string): FileKind[] => Object.values(loanFile).filter(kind => kind.category.startsWith(`IFTC_${group}_`))
