import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** The village shown to users without an area: its code (12 digits) and name. */
  defaultVillage: { code: '', name: '' },
  /** The address of the QR code's picture for invitations to the village's groups. */
  inviteCode: '',
  /** The web site whose page "/map" shows a village's infrastructure. */
  villageMapHost: '',
})
