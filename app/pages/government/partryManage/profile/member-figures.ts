import { useQeltSaveStore } from '@app/stores/qelt-save'
import { zaraPromiseClient } from '@packages/tavlo-core-app/clients'
import { CountryPartyCommitteeReq } from '@proto/zara'

/** Counts the members of a village's party branch. The branch's profile hands them on to the page of member statistics. */
export async function countMembers(area: string) {
  const { farmerimageListList: figures } = (await zaraPromiseClient.findCountryPartyCommitteeCountList(new CountryPartyCommitteeReq().setArea(area))).toObject()
  useQeltSaveStore().setryPartyer(figures)
  return figures
}
