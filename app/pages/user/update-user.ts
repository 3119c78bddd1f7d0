/*
 * Changes the nickname or picture on the server first, then puts the value from the reply, not the
 * argument, into the user store.
 */
import { accepted, resendIfLost } from '@kit/data'
import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { UserReq } from '@proto/zara'

export async function updateUser(field: 'nickName' | 'picUrl', value: string) {
  const reply = accepted(await resendIfLost(zaraPromiseClient.updateUserInfo(UserReq.from({ [field]: value }))))
  useUserStore().change({ [field]: reply.toObject()[field] })
}
