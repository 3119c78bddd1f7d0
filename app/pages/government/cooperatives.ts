import { bars } from '@kit/charts'
import { qeltPromiseClient } from '@packages/tavlo-core-app/clients'
import { VillageMessageReq } from '@proto/collective'

/** The cooperatives of the pilot villages, their totals, and a chart with the price of a share in each cooperative. */
export async function findCooperatives() {
  const { resultList: villages } = (await qeltPromiseClient.findVillageMessage(new VillageMessageReq())).toObject()
  const sum = (key: 'holderCount' | 'personCount' | 'shareCount') =>
    villages.reduce((sum, village) => sum + village[key], 0)
  return {
    villages,
    figures: [
      { name: '股东总数', value: sum('holderCount'), unit: '人' },
      { name: '股民总数', value: sum('personCount'), unit: '人' },
      { name: '股份总数', value: sum('shareCount'), unit: '份' },
    ],
    prices: bars(
      villages.map(({ name }) => name),
      [{ name: '单股股金', values: villages.map(({ shareMoney }) => shareMoney) }],
      { unit: '单位：元' },
    ),
  }
}
