/** Whom a villager can turn to; a card on the home screen. */
export interface Contact {
  /** The card's title, and the organisation at its right. */
  head: string
  headRight: string
  name: string
  post: string
  tel: string
  address: string
  /** What he helps with, a line each. */
  list: string[]
}

/** What differs from one deployment to the next. `settings.js` beside index.html sets it before the app starts. */
export interface Settings {
  /** The platform's API base URL. */
  baseUrl: string
  /** Base URL of the farm-subsidy and of the one-card back end; empty means the platform's own. */
  nbBaseUrl: string
  yktBaseUrl: string
  /** Base URL of the plain-HTTP back end. */
  httpBaseUrl: string
  /** Web pages of the privacy policy and the user agreement; empty means those shipped with the app. */
  policy: string
  agreement: string
  oauthClientId: string
  oauthClientSecret: string
  wxAppId: string
  wxH5Id: string
  /** By which WeChat returns to the iPhone's package. */
  wxUniversalLink: string
  /** The store that this package is offered in; "yyb" hides some entries. */
  channel: string
  /** The geocoding and place service, and its key. */
  mapHost: string
  mapKey: string
  /** Where a route is shown when the phone has no map app. */
  routeSite: string
  /** Base address of the map apps' icons. */
  imgHost: string
  /** What Tencent's and AMap's apps want to know of the app that opens them. */
  tencentMapKey: string
  amapSource: string
  /** The live-video platform. */
  videoHost: string
  /** RSA public key: the Base64 text of a DER-encoded SubjectPublicKeyInfo. */
  rsaPublicKey: string
  hotline: string
  /** Stands for a user without a portrait. */
  portrait: string
  contacts: Contact[]
}

declare global {
  interface Window { qeltiaSettings?: Partial<Settings> }
}

/** The deployment's values for these keys, else the given ones. An area reads its own so, in a settings.ts beside its pages. */
export function readSettings<Own extends object>(defaults: Own): Own {
  return { ...defaults, ...globalThis.window?.qeltiaSettings }
}

/** Without these nobody can sign in. */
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
