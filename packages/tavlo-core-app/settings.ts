/** A person whom villagers can ask for help, shown as a card on the home screen. */
export interface Contact {
  /** The card's title, and the organisation to the right of it. */
  head: string
  headRight: string
  name: string
  post: string
  tel: string
  address: string
  /** The lines of text on the card, such as what the person can help with. */
  list: string[]
}

/** The settings of a deployment. `settings.js` beside index.html sets them before the app starts. */
export interface Settings {
  /** The platform's API base URL. */
  baseUrl: string
  /** Base URLs of the farm-subsidy and the one-card back ends. If empty, `baseUrl` is used. */
  nbBaseUrl: string
  yktBaseUrl: string
  /** The base URL of the services that are called by plain HTTP instead of gRPC. If empty, `baseUrl` is used. */
  httpBaseUrl: string
  /** URLs of the privacy policy and the user agreement. If empty, the texts in the app are used. */
  policy: string
  agreement: string
  oauthClientId: string
  oauthClientSecret: string
  wxAppId: string
  wxH5Id: string
  /** The universal link by which WeChat returns to the app on an iPhone. */
  wxUniversalLink: string
  /** The app store that this build is for. For "yyb" the app hides some menu entries and the home screen's news. */
  channel: string
  /** The base URL and the key of the map service, which finds addresses and places. */
  mapHost: string
  mapKey: string
  /** The website that shows a route if the phone has no map app. */
  routeSite: string
  /** The base URL of the map apps' icons. */
  imgHost: string
  /** The values that identify this app to the map apps of Tencent and AMap when it opens them. */
  tencentMapKey: string
  amapSource: string
  /** The base URL of the live-video platform. */
  videoHost: string
  /**
   * The RSA public key for encrypting texts (`@kit/encryption`): the Base64 text of a DER-encoded SubjectPublicKeyInfo.
   * No page needs it yet.
   */
  rsaPublicKey: string
  hotline: string
  /** The picture that is shown for people without a portrait. */
  portrait: string
  contacts: Contact[]
}

declare global {
  interface Window { qeltiaSettings?: Partial<Settings> }
}

/**
 * Returns the settings of the deployment, and `defaults` for missing ones. Parts of the app with settings of their own
 * call this too, most of them in a settings.ts beside their pages.
 */
export function readSettings<Own extends object>(defaults: Own): Own {
  return { ...defaults, ...globalThis.window?.qeltiaSettings }
}

/** If one of these is missing, the app shows only an error message, because users could not sign in. */
export const requiredSettings = ['baseUrl', 'oauthClientId', 'oauthClientSecret'] as const

export const settings = readSettings<Settings>({
  baseUrl: '',
  nbBaseUrl: '',
  yktBaseUrl: '',
  httpBaseUrl: '',
  policy: '',
  agreement: '',
  oauthClientId: '',
  oauthClientSecret: '',
  wxAppId: '',
  wxH5Id: '',
  wxUniversalLink: '',
  channel: '',
  mapHost: '',
  mapKey: '',
  routeSite: '',
  imgHost: '',
  tencentMapKey: '',
  amapSource: 'qeltia',
  videoHost: '',
  rsaPublicKey: '',
  hotline: '',
  portrait: './static/image/portrait.svg',
  contacts: [],
})
