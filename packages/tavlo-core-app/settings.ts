/** A person whom villagers can ask for help, shown as a card on the home screen. */
export interface Contact {
  /** The card's title, and the organisation to the right of it. */
  head: string
  headRight: string
  name: string
  post: string
  tel: string
  address: string
  /** What the person can help with, one entry per line. */
  list: string[]
}

/** The settings of a deployment. `settings.js` beside index.html sets them before the app starts. */
export interface Settings {
  /** The platform's API base URL. */
  baseUrl: string
  /** Base URLs of the farm-subsidy and the one-card back ends. If empty, `baseUrl` is used. */
  nbBaseUrl: string
  yktBaseUrl: string
  /** Base URL of the plain-HTTP back end. */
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
  /** The app store that this build is for. "yyb" hides some menu entries. */
  channel: string
  /** The geocoding and place service, and its key. */
  mapHost: string
  mapKey: string
  /** The website that shows a route if the phone has no map app. */
  routeSite: string
  /** Base address of the map apps' icons. */
  imgHost: string
  /** The values that identify this app to the map apps of Tencent and AMap when it opens them. */
  tencentMapKey: string
  amapSource: string
  /** The live-video platform. */
  videoHost: string
  /** RSA public key: the Base64 text of a DER-encoded SubjectPublicKeyInfo. */
  rsaPublicKey: string
  hotline: string
  /** The picture of users without a portrait. */
  portrait: string
  contacts: Contact[]
}

declare global {
  interface Window { qeltiaSettings?: Partial<Settings> }
}

/** Returns the settings of the deployment, and `defaults` for missing ones. Each area of the app calls this in the settings.ts beside its pages. */
export function readSettings<Own extends object>(defaults: Own): Own {
  return { ...defaults, ...globalThis.window?.qeltiaSettings }
}

/** Users cannot sign in if one of these is missing. */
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
