import type { XyItemLoanDto } from '@proto/xyloan/drawdown'
import { drawdownState } from '@codes/xyloan'

type Drawdown = XyItemLoanDto.AsObject

/**
 * Returns the drawdown if the bank has paid it out, otherwise an empty record. After a failed payout (放款异常), a drawdown
 * may have an amount and dates all the same, because the bank's form requires them.
 */
export function payoutOf(loan: Drawdown): Partial<Drawdown> {
  return loan.loanState || loan.loanOpState === drawdownState.disbursed ? loan : {}
}
