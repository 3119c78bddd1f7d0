import type { GuardTarget } from '@kit/pages'
import { guard as admit, deny } from '@packages/tavlo-oauth-app/guard'
import { hasMenu } from './menu'

/** The greenhouse opens only for who has it in his menu: the outside services behind it ask nobody who he is. */
export async function guard(target: GuardTarget) {
  const answer = await admit(target)
  const isOpen = answer !== true || !/^\/pages\/greenHouse\//.test(target.path) || await hasMenu('greenhouse')
  return isOpen ? answer : deny()
}
