import type { GuardTarget } from '@kit/pages'
import { guard as admit, deny } from '@packages/tavlo-oauth-app/guard'
import { hasMenu } from './menu'

/**
 * The greenhouse's pages open only for users who have them in their menu, because the external services behind them do
 * not check the user.
 */
export async function guard(target: GuardTarget) {
  const answer = await admit(target)
  const isOpen = answer !== true || !/^\/pages\/greenHouse\//.test(target.path) || await hasMenu('greenhouse')
  return isOpen ? answer : deny()
}
