// The two steps of changing the phone number. Each function returns props for the form of its step, `<PhoneProof>`.
import { accepted, useWrite } from '@kit/data'
import { usePage } from '@kit/pages'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { confirmPhoneReq, UpdatePhoneReq } from '@proto/nbapp'
import { appPromiseClient } from './clients'

interface Ending {
  done: string
  wait?: 'toast'
  /** Called with the phone number that the user has typed in this step. */
  then: (phone: string) => unknown
}

export function useOldPhoneStep({ then, ...ending }: Ending) {
  const onConfirm = useWrite(
    (oldPhone: string, phoneYzm: string) => appPromiseClient.confirmPhone(confirmPhoneReq.from({ oldPhone, phoneYzm })),
    {
      ok: reply => reply.getIsSuccess(),
      failed: '验证失败，请重试',
      repeatable: true,
      ...ending,
      then: (_, phone) => then(phone),
    },
  )
  return { note: '更换手机号需要使用旧手机号进行账号检验，如果旧手机号不能接收短信，则暂不支持更换手机号', onConfirm }
}

/**
 * The first step passes the old number as `oldphone`. It is kept out of the URL, so it is missing after a reload: then
 * use the account's number.
 */
export function useNewPhoneStep({ then, ...ending }: Ending) {
  const { oldphone = useUserStore().user?.mobilePhone } = usePage().query
  const onConfirm = useWrite(
    async (newPhone: string, phoneYzm: string) => {
      const request = UpdatePhoneReq.from({ oldPhone: oldphone, newPhone, phoneYzm })
      const failure = await appPromiseClient.updatePhone(request)
        .then(reply => void accepted(reply, reply => reply.getIsSuccess()))
        .catch(failure => failure)
      // Load the account again to show the new number. If the account has this number although the call failed, only
      // the reply was lost, and the change was successful.
      const account = await useUserStore().userInfo().catch(() => undefined)
      if (failure && (newPhone === oldphone || account?.mobilePhone !== newPhone))
        throw failure
    },
    { failed: '手机号修改失败，请重试', ...ending, then: (_, phone) => then(phone) },
  )
  return { note: '更换手机号,下次登录使用新的手机号登录', onConfirm }
}
