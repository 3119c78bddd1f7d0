/** Sign-in services of the phone. The shell around the app provides them; a plain browser has none. */
export interface PhoneServices {
  wechat?: {
    services: () => Promise<string[]>
    /** Answers the authorisation code. */
    authorize: (request: { scope: string, state: string }) => Promise<string>
  }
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
