import { unlessEmpty, useLoaded } from '@kit/data'
import { usePage } from '@kit/pages'
import { travelPromiseClient } from '@packages/tavlo-core-app/clients'
import { UUIDValue } from '@proto/types'

/** Loads the tourist site with the `id` in the page's query. */
export function useSite() {
  const { id = '' } = usePage().query
  return useLoaded(async () => unlessEmpty(await travelPromiseClient.findTravelSiteById(UUIDValue.of(id))))
}
