import { relation } from '@codes/xccs'
import { findIfLost } from '@kit/data'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { XccsPeopleRelationship, XccsPeopleRelationshipDto, XccsPeopleRelationshipReq } from '@proto/xccs'
import { XccsAppPromiseClient } from '../../clients'

export interface Seller { productUserId: string, productUserName?: string }

/** Whom the user follows, who follows him or, without a type, whom he has blocked. */
export async function findRelations(type?: 'follow' | 'fans') {
  return (await XccsAppPromiseClient.findXccsPeopleRelationshipList(XccsPeopleRelationshipReq.from({ type }))).toObject().resultsList
}

/** A lost reply is looked up in the user's list. */
async function relate({ productUserId, productUserName }: Seller, actionType: string, isWanted: boolean, isOn: boolean, type?: 'follow') {
  const asWanted = (isOn: boolean) => isOn === isWanted ? XccsPeopleRelationshipDto.from({ code: '200', actionType: isOn ? actionType : '' }) : undefined
  return asWanted(isOn) ?? findIfLost(XccsAppPromiseClient.addXccsPeopleRelationship(XccsPeopleRelationship.from({ productUserId, productUserName, actionType })), async () =>
    asWanted((await findRelations(type)).some(row => row.productUserId === productUserId)))
}

/** The same request follows and unfollows: who `isFollowed` by now as the user wishes stays so. */
export const switchFollow = (seller: Seller, isWanted: boolean, isFollowed = !isWanted) => relate(seller, relation.follow, isWanted, isFollowed, 'follow')
export const blacklist = (seller: Seller) => relate(seller, relation.blacklist, true, false)

export const isMe = (userId: string) => useUserStore().user?.userId === userId
