import type { FirstDraw } from '@proto/xyloan/drawdown-progress'
import { StringValue } from '@proto/types'
import { xyloanActivitiClient } from '../../clients'
import { isOwn } from '../staff/decision'

/** The steps of this kind that the user himself has taken since then on the item's drawdowns. What he has decided stands in the drawdown's own record. */
export async function findOwnSteps(since: number, kind: 'checkProtect' | 'issueConfirmation' | 'makeLoans', itemId?: { value: string }) {
  const { firstDraw, list } = (await xyloanActivitiClient.findDrawInfoById(StringValue.of(itemId?.value))).toObject()
  const drawdowns: Partial<FirstDraw.AsObject>[] = [firstDraw ?? {}, ...list?.listList ?? []]
  return drawdowns.flatMap(steps => steps[kind] ?? []).filter(step => isOwn(since, step.opDate, step.opUsername))
}
