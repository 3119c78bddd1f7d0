/*
 * Gives the county pages that need a query the village, cooperative or parcel to open. Each query
 * is built by a function when it is needed, so the ids of cooperatives and parcels come from the
 * current platform data.
 */
import type { Visits } from '../visits'
import { cooperatives } from '@platform/collective/cooperatives'
import { parcels } from '@platform/zara/land'

const village = () => ({ id: '990121100201', name: '柳湾村' })
const cooperative = () => ({ id: cooperatives.all[0]!.collectiveId!.value })
/**
 * `edit` is the text 'true', as it would be in a URL. The parcel pages are visited as `test4`, the
 * account that edits parcels in the tests of this area.
 */
const parcel = () => ({ id: parcels.all[0]!.landlId!.value, landName: parcels.all[0]!.landName, edit: 'true' })

const totality = '/pages/government/totality'

export default {
  [`${totality}/coperationProfile/cooperationVillageProfile/cooperationVillageProfile`]: { query: cooperative },
  [`${totality}/industryProfile/industryVillageProfile/industryVillageProfile`]: { query: village },
  [`${totality}/landProfile/landVillageProfile/landVillageProfile`]: { query: village },
  [`${totality}/landProfile/landQuery/landDetail`]: { as: 'test4', query: parcel },
  [`${totality}/landProfile/landQuery/landEdit`]: { as: 'test4', query: parcel },
  [`${totality}/villageProfile/villageProfile`]: { query: village },
} satisfies Visits
