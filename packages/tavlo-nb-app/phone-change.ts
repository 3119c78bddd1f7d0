import { accepted, useWrite } from '@kit/data'
// The two steps of a change of the phone number, each as the properties of a <PhoneProof>.
import { usePage } from '@kit/pages'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { confirmPhoneReq, UpdatePhoneReq } from '@proto/nbapp'
import { appPromiseClient } from './clients'

interface Ending {
  done: string
  wait?: 'toast'
  /** Gets the number of this step. */
  then: (phone: string) => unknown
}

export function useOldPhoneStep({ then, ...ending }: Ending) {
  const onConfirm = useWrite(
    (oldPhone: string, phoneYzm: string) => appPromiseClient.confirmPhone(confirmPhoneReq.from({ oldPhone, phoneYzm })),
    { ok: reply => reply.getIsSuccess(), failed: '验证失败，请重试', repeatable: true, ...ending, then: (_, phone) => then(phone) },
  )
  return { note: '更换手机号需要使用旧手机号就行账号检验，如果旧手机号不能接收短信，则暂不支持更换手机号', onConfirm }
}

/** The page is opened with `oldphone`, which is not in the address: after a reload the account's own number stands for it. */
export function useNewPhoneStep({ then, ...ending }: Ending) {
  const { oldphone = useUserStore().user?.mobilePhone } = usePage().query
  const onConfirm = useWrite(
    async (newPhone: string, phoneYzm: string) => {
      const failure = await appPromiseClient.updatePhone(UpdatePhoneReq.from({ oldPhone: oldphone, newPhone, phoneYzm }))
        .then(reply => void accepted(reply, reply => reply.getIsSuccess()))
        .catch(failure => failure)
      // The app goes by the account as it is now. It also tells of a change whose reply was lost, which has a second try refused.
      const account = await useUserStore().userInfo().catch(() => undefined)
      if (failure && (newPhone === oldphone || account?.mobilePhone !== newPhone))
        throw failure
    },
    { failed: '手机号修改失败，请重试', ...ending, then: (_, phone) => then(phone) },
  )
  return { note: '更换手机号,下次登录使用新的手机号登录', onConfirm }
}
