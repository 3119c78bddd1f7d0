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
  /** Area code of the county whose pilot villages the platform serves. */
  countyCode: string
  /** The village that the village pages show to a user without an area: its code, of 12 digits, and its name. */
  defaultVillage: { code: string, name: string }
  /** Area code of the village whose page lists the people of special concern; empty shows the list nowhere. */
  keyCareVillageCode: string
  /** Picture of the QR code on the invitation to the village's groups. */
  inviteCode: string
  oauthClientId: string
  oauthClientSecret: string
  wxAppId: string
  wxH5Id: string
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
  /** Below it lies "/map", the web page that shows a village's infrastructure. */
  villageMapHost: string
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

export const settings: Settings = {
  baseUrl: '',
  nbBaseUrl: '',
  yktBaseUrl: '',
  httpBaseUrl: '',
  policy: '',
  agreement: '',
  countyCode: '',
  defaultVillage: { code: '', name: '' },
  keyCareVillageCode: '',
  inviteCode: '',
  oauthClientId: '',
  oauthClientSecret: '',
  wxAppId: '',
  wxH5Id: '',
  channel: '',
  mapHost: '',
  mapKey: '',
  routeSite: '',
  imgHost: '',
  tencentMapKey: '',
  amapSource: 'qeltia',
  villageMapHost: '',
  videoHost: '',
  rsaPublicKey: '',
  hotline: '',
  portrait: './static/image/portrait.svg',
  contacts: [],
  ...globalThis.window?.qeltiaSettings,
}
