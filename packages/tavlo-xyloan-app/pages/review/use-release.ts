import type { LoanFile } from '../../files'
import { unlessEmpty, useEdited } from '@kit/data'
import { usePage } from '@kit/pages'
import { StringValue } from '@proto/types'
import { xyloanActivitiClient, xyloanClient } from '../../clients'
import { dateFormat, haveSettle, moneyFormat } from '../../filters'

/**
 * Loads the drawdown that is to be released from the guarantee. Finds it by the `taskId` in the page's query, with the
 * proofs uploaded so far. Without a `taskId`, finds it by the `loanId`.
 */
export function useRelease() {
  const { taskId, loanId } = usePage().query
  return useEdited(async () => {
    const { loan, file } = taskId
      ? (await xyloanActivitiClient.findXyItemLoanByTaskId(StringValue.of(taskId))).toObject()
      : { loan: unlessEmpty(await xyloanClient.findXyItemLoanById(StringValue.of(loanId))), file: undefined }
    return loan && {
      loanId: loanId ?? loan.loanId?.value ?? '',
      itemId: loan.itemId?.value ?? '',
      proofs: (file?.listList ?? []) as LoanFile[],
      facts: {
        loanAmount: moneyFormat(loan.loanAmount),
        loanStartDate: dateFormat(loan.loanStartDate),
        loanEndDate: dateFormat(loan.loanEndDate),
        loanPeriod: loan.loanPeriod,
        haveSettle: haveSettle(loan.haveSettle),
      },
    }
  })
}
