import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** The village shown to users without an area: its code (12 digits) and name. */
  defaultVillage: { code: '', name: '' },
  /** The URL of a picture: the QR code that people scan to join the groups of `defaultVillage`. */
  inviteCode: '',
  /** The web site whose page "/map" shows a village's infrastructure. */
  villageMapHost: '',
})
