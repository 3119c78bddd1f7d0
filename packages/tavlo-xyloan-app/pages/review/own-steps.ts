import type { FirstDraw } from '@proto/xyloan/drawdown-progress'
import { StringValue } from '@proto/types'
import { xyloanActivitiClient } from '../../clients'
import { isOwn } from '../staff/decision'
import { sinceOpened } from './task-actions'

/**
 * Finds the steps of one kind that the signed-in user has done since the time `since`, in all drawdowns of a loan
 * application. A step does not contain the user's decision, so the caller must also compare the stored drawdown or
 * payment with the form that was sent.
 */
export async function findOwnSteps(
  since: number,
  kind: 'checkProtect' | 'issueConfirmation' | 'makeLoans',
  itemId?: { value: string },
) {
  const { firstDraw, list } = (await xyloanActivitiClient.findDrawInfoById(StringValue.of(itemId?.value))).toObject()
  const drawdowns: Partial<FirstDraw.AsObject>[] = [firstDraw ?? {}, ...list?.listList ?? []]
  return drawdowns
    .flatMap(steps => steps[kind] ?? [])
    .filter(step => isOwn(sinceOpened(since), step.opDate, step.opUsername))
}
