/*
 * Requests the party committee counts of an area and returns the reply's list as plain objects.
 */
import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { CountryPartyCommitteeReq } from '@proto/zara'

export async function countMembers(area: string) {
  const reply = await zaraPromiseClient.findCountryPartyCommitteeCountList(CountryPartyCommitteeReq.from({ area }))
  return reply.toObject().farmerimageListList
}
