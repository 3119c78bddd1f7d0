import { relation } from '@codes/xccs'
import { findIfLost } from '@kit/data'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { XccsPeopleRelationship, XccsPeopleRelationshipDto, XccsPeopleRelationshipReq } from '@proto/xccs'
import { XccsAppPromiseClient } from '../../clients'

export interface Seller { productUserId: string, productUserName?: string }

/** Loads the sellers that the user follows, the user's fans or, without a type, the blocked sellers. */
export async function findRelations(type?: 'follow' | 'fans') {
  const reply = await XccsAppPromiseClient.findXccsPeopleRelationshipList(XccsPeopleRelationshipReq.from({ type }))
  const { resultsList } = reply.toObject()
  // Without a type, some services also return the followed sellers.
  return type ? resultsList : resultsList.filter(row => row.actionType !== relation.follow)
}

/**
 * Follows or blocks a seller, or undoes that. The request only switches the state, so it is not sent if the current
 * state `isOn` is already the wanted one. After a lost reply, the list of followed or blocked sellers shows whether the
 * change was stored.
 */
async function setRelation(
  { productUserId, productUserName }: Seller,
  actionType: string,
  isWanted: boolean,
  isOn: boolean,
  type?: 'follow',
) {
  const replyIfWanted = (isOn: boolean) =>
    isOn === isWanted ? XccsPeopleRelationshipDto.from({ code: '200', actionType: isOn ? actionType : '' }) : undefined
  const reply = replyIfWanted(isOn)
  if (reply)
    return reply
  const request = XccsPeopleRelationship.from({ productUserId, productUserName, actionType })
  return findIfLost(XccsAppPromiseClient.addXccsPeopleRelationship(request), async () =>
    replyIfWanted((await findRelations(type)).some(row => row.productUserId === productUserId)))
}

/** Follows or unfollows a seller. `isFollowed` is the current state. */
export function switchFollow(seller: Seller, isWanted: boolean, isFollowed = !isWanted) {
  return setRelation(seller, relation.follow, isWanted, isFollowed, 'follow')
}

/**
 * Blocks a seller. If the user has already blocked them, nothing is sent: some services would then remove the seller
 * from the blacklist.
 */
export async function blacklist(seller: Seller) {
  const blocked = await findRelations().catch(() => [])
  return setRelation(seller, relation.blacklist, true, blocked.some(row => row.productUserId === seller.productUserId))
}

export const isMe = (userId: string) => useUserStore().user?.userId === userId
