import { readSettings } from '@packages/tavlo-core-app/settings'

export const settings = readSettings({
  /** The area code of the county. The page "试点村--土地详情" shows the land of its pilot villages. */
  countyCode: '',
  /** The area code of the village whose page shows the list of people in need of care. If it is empty, no page does. */
  keyCareVillageCode: '',
})
