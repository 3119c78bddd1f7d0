import type { OneTapScreen } from '@kit/device'
import { oneTap } from '@kit/device'
import { messageOf, toast } from '@kit/messages'
import { pages } from '@kit/pages'
import { documentUrl } from './agreement'
import { ROOT_PAGE } from './routes'
import { useUserStore } from './stores/user'

/**
 * Offers to sign in with the phone number of the SIM card. Does nothing if the phone does not support this or the user
 * declines. When the phone is ready, `isWanted` tells whether the user is still at the first step of the sign-in page.
 * If not, no offer is made.
 */
export async function signInByOneTap(isWanted: () => boolean) {
  const service = oneTap()
  if (!service)
    return
  const screen: OneTapScreen = {
    logo: 'static/logo.png',
    button: '本机号码一键登录',
    privacy: [
      { title: '用户服务协议', url: documentUrl('agreement') },
      { title: '隐私政策', url: documentUrl('policy') },
    ],
  }

  let phone: string | undefined
  try {
    await service.preLogin()
    if (!isWanted())
      return
    // Ask again if the number cannot be loaded. If the user chooses another way, `login` throws and ends the loop.
    while (!phone) {
      const proof = await service.login(screen)
      phone = await service.getPhoneNumber(proof).then(({ phoneNumber }) => phoneNumber, tellFailure)
    }
  }
  catch {
    return service.close()
  }

  try {
    await useUserStore().loginPhone({ phone, loginType: '2' })
    await toast('登录成功', { kind: 'success', duration: 2000 })
    await pages.relaunch(ROOT_PAGE)
  }
  catch {
    toast('登录失败', { kind: 'error' })
  }
  service.close()
}

function tellFailure(failure: { errMsg?: string }): undefined {
  toast(messageOf(failure.errMsg, '登录失败'), { kind: 'error' })
}
