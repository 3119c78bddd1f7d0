import { OrganReq } from '@proto/yktapp'
import { yktAppPromiseClient } from './clients'

/** The departments in charge of an area's subsidies, as options. */
export async function findOrgans(areaCode: string) {
  const { organResList } = (await yktAppPromiseClient.getOrganByArea(OrganReq.from({ areaCode }))).toObject()
  return organResList.map(({ organId, organName }) => ({ value: organId, label: organName }))
}
