import { relation } from '@codes/xccs'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { XccsPeopleRelationship } from '@proto/xccs'
import { XccsAppPromiseClient } from '../../clients'

export interface Seller { productUserId: string, productUserName?: string }

function relate(actionType: string) {
  return ({ productUserId, productUserName }: Seller) =>
    XccsAppPromiseClient.addXccsPeopleRelationship(XccsPeopleRelationship.from({ productUserId, productUserName, actionType }))
}

/** The same request follows and unfollows. */
export const switchFollow = relate(relation.follow)
export const blacklist = relate(relation.blacklist)

export const isMe = (userId: string) => useUserStore().user?.userId === userId
