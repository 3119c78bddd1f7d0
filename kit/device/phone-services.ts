import { wechatAnswer } from './wechat-answer'

/** Services of the phone and its apps. The native app provides them as `window.qeltiaPhone`; a browser has none. */
export interface PhoneServices {
  /** A call that opens WeChat may stay without an answer, so wait for it with `wechatAnswer`. */
  wechat?: {
    services: () => Promise<string[]>
    /** Resolves to the authorisation code. */
    authorize: (request: { scope: string, state: string }) => Promise<string>
    /** Rejects if the payment fails, but not if the user cancels it. */
    pay?: (order: PaymentOrder) => Promise<'paid' | 'cancelled'>
    share?: (page: SharedPage) => Promise<void>
    /** Rejects if WeChat does not start, or has not authorised this app, but not if the user cancels it. */
    launchMiniProgram?: (program: MiniProgram) => Promise<void>
  }
  /**
   * Opens a URL in the app that handles its scheme. Resolves to false if there is no such app. If this method is
   * missing, the kit opens the URL itself.
   */
  openApp?: (url: string) => Promise<boolean>
  /** Sign-in with the phone number of the SIM card, which the carrier confirms. */
  oneTap?: {
    /** Rejects if the phone has no SIM card or no mobile data. */
    preLogin: () => Promise<void>
    /**
     * Opens a full-screen page that asks the user to sign in with the SIM card's number. Resolves to the argument for
     * `getPhoneNumber`. Rejects if the user chooses another way to sign in. The page stays open until `close` is
     * called. If `login` is called again before that, the same page asks the user again.
     */
    login: (screen: OneTapScreen) => Promise<OneTapProof>
    close: () => void
    getPhoneNumber: (proof: OneTapProof) => Promise<{ phoneNumber: string }>
  }
}

/** A web page to share in a chat ("WXSceneSession") or in the Moments ("WXSceneTimeline"). */
export interface SharedPage {
  scene: 'WXSceneSession' | 'WXSceneTimeline'
  href: string
  title: string
  imageUrl: string
}
export interface MiniProgram { id: string, path: string }
/** A payment that the service has prepared and signed. Pass `packagevalue` to WeChat as "package". */
export type PaymentOrder = Record<
  'appid' | 'partnerid' | 'prepayid' | 'packagevalue' | 'noncestr' | 'timestamp' | 'sign',
  string
>
export interface OneTapScreen { logo: string, button: string, privacy: { title: string, url: string }[] }
export interface OneTapProof { access_token: string, openid: string }

declare global {
  interface Window { qeltiaPhone?: PhoneServices }
}

export const wechat: Required<PhoneServices>['wechat'] = {
  services: async () => window.qeltiaPhone?.wechat?.services() ?? [],
  async authorize(request) {
    const code = await wechatAnswer(window.qeltiaPhone!.wechat!.authorize(request))
    if (!code)
      throw new Error('未收到微信的授权结果')
    return code
  },
}

export const oneTap = () => window.qeltiaPhone?.oneTap
