import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { CountryPartyCommitteeReq } from '@proto/zara'

export async function countMembers(area: string) {
  return (await zaraPromiseClient.findCountryPartyCommitteeCountList(new CountryPartyCommitteeReq().setArea(area))).toObject().farmerimageListList
}
