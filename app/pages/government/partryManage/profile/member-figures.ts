import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { CountryPartyCommitteeReq } from '@proto/zara'

export async function countMembers(area: string) {
  const reply = await zaraPromiseClient.findCountryPartyCommitteeCountList(new CountryPartyCommitteeReq().setArea(area))
  return reply.toObject().farmerimageListList
}
