import { useOptions } from '@kit/forms'
import { Empty } from '@proto/xyloan/application'
import { xyloanExtraClient } from './clients'

/** The partner banks as options, with their `organId` as value. */
export async function findBanks() {
  const { organdtoList } = (await xyloanExtraClient.findBankByParent(new Empty())).toObject()
  return organdtoList.map(bank => ({ value: bank.organId, label: bank.organName }))
}

export const useBankList = () => useOptions(findBanks, undefined, { lasting: true })
