import { logError } from '@kit/log'
import { accepted, ifLost } from '@kit/replies'
import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { UserReq } from '@proto/zara'

/** Changes the user's own nickname or portrait, here and on the platform. After a lost reply it shows what is stored there. */
export async function updateUser(field: 'nickName' | 'picUrl', value: string) {
  const store = useUserStore()
  const sent = zaraPromiseClient.updateUserInfo(UserReq.from({ [field]: value }))
  const reply = accepted(await ifLost(sent, () => store.userInfo().catch(logError)))
  store.SET_USER({ ...store.user!, [field]: reply.toObject()[field] })
}
