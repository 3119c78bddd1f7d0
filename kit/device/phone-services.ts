/** Services of the phone and of the apps on it. The shell around the app provides them; a plain browser has none. */
export interface PhoneServices {
  wechat?: {
    services: () => Promise<string[]>
    /** Answers the authorisation code. */
    authorize: (request: { scope: string, state: string }) => Promise<string>
    /** Fails when the payment does; that the user turns back is no failure. */
    pay?: (order: PaymentOrder) => Promise<'paid' | 'cancelled'>
    share?: (page: SharedPage) => Promise<void>
    /** Fails when WeChat does not start, or has not authorised this app. */
    launchMiniProgram?: (program: MiniProgram) => Promise<void>
  }
  /** Hands an address to the app that its scheme names; false when there is none. Without it the phone's launcher does that. */
  openApp?: (url: string) => Promise<boolean>
  /** Sign-in with the number of the phone's own SIM, proved by its carrier. */
  oneTap?: {
    /** Fails when the phone has no SIM or no mobile data. */
    preLogin: () => Promise<void>
    /**
     * Opens the full-screen authorisation, or asks again on one that is still open; answers what `getPhoneNumber` takes.
     * Fails when the user leaves it for another way in.
     */
    login: (screen: OneTapScreen) => Promise<OneTapProof>
    close: () => void
    getPhoneNumber: (proof: OneTapProof) => Promise<{ phoneNumber: string }>
  }
}

/** A web page for a chat ("WXSceneSession") or for the Moments. */
export interface SharedPage { scene: 'WXSceneSession' | 'WXSceneTimeline', href: string, title: string, imageUrl: string }
export interface MiniProgram { id: string, path: string }
/** A payment as the service has prepared and signed it. WeChat's own name for `packagevalue` is "package". */
export type PaymentOrder = Record<'appid' | 'partnerid' | 'prepayid' | 'packagevalue' | 'noncestr' | 'timestamp' | 'sign', string>
export interface OneTapScreen { logo: string, button: string, privacy: { title: string, url: string }[] }
export interface OneTapProof { access_token: string, openid: string }

declare global {
  interface Window { qeltiaPhone?: PhoneServices }
}

export const wechat: Required<PhoneServices>['wechat'] = {
  services: async () => window.qeltiaPhone?.wechat?.services() ?? [],
  authorize: async request => window.qeltiaPhone!.wechat!.authorize(request),
}

export const oneTap = () => window.qeltiaPhone?.oneTap
