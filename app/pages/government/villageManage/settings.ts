import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** The village that these pages show to a user without an area: its code, of 12 digits, and its name. */
  defaultVillage: { code: '', name: '' },
  /** Picture of the QR code on the invitation to the village's groups. */
  inviteCode: '',
  /** Below it lies "/map", the web page that shows a village's infrastructure. */
  villageMapHost: '',
})
