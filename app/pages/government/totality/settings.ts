import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** Area code of the county whose pilot villages the platform serves. */
  countyCode: '',
  /** Area code of the village whose page lists the people of special concern; empty shows the list nowhere. */
  keyCareVillageCode: '',
})
