import { relation } from '@codes/xccs'
import { replyOf } from '@kit/data'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { XccsPeopleRelationship, XccsPeopleRelationshipDto, XccsPeopleRelationshipReq } from '@proto/xccs'
import { XccsAppPromiseClient } from '../../clients'

export interface Seller { productUserId: string, productUserName?: string }

/** Whom the user follows, who follows him or, without a type, whom he has blocked. */
export async function findRelations(type?: 'follow' | 'fans') {
  return (await XccsAppPromiseClient.findXccsPeopleRelationshipList(XccsPeopleRelationshipReq.from({ type }))).toObject().resultsList
}

/** A lost reply is looked up in the user's list. */
function relate({ productUserId, productUserName }: Seller, actionType: string, wasOn: boolean, type?: 'follow') {
  return replyOf(XccsAppPromiseClient.addXccsPeopleRelationship(XccsPeopleRelationship.from({ productUserId, productUserName, actionType })), async () => {
    const isOn = (await findRelations(type)).some(row => row.productUserId === productUserId)
    return isOn === wasOn ? undefined : XccsPeopleRelationshipDto.from({ code: '200', actionType: isOn ? actionType : '' })
  })
}

/** The same request follows and unfollows. */
export const switchFollow = (seller: Seller, wasFollowed: boolean) => relate(seller, relation.follow, wasFollowed, 'follow')
export const blacklist = (seller: Seller) => relate(seller, relation.blacklist, false)

export const isMe = (userId: string) => useUserStore().user?.userId === userId
