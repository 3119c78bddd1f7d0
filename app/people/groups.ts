import { zaraPromiseClient } from '@app/clients'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { CountryPersonGroupReq } from '@proto/zara'

/** The latest groups of the user's area, each with its members. */
export async function findGroups() {
  const { user } = useUserStore()
  const request = new CountryPersonGroupReq().setCurPage(1).setPageSize(10).setArea((user && user.areaCode) || '')
  return (await zaraPromiseClient.findCountryPersonGroupPage(request)).toObject().resultsList
}
