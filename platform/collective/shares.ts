import { residence } from '@codes/zara'
import { CollectiveShareDto } from '@proto/collective'
import { collectiveService } from '@proto/collective/service'
import { areaName, pilotVillages } from '../county'
import { people } from '../people'
import { serve } from '../serve'
import { table } from '../table'
import { cooperatives } from './cooperatives'

/** Yuan a share, for each pilot village. */
const prices = [102.73, 404.9, 219, 406.12, 86.53, 55.5]

/** Each holder's shares in his village's cooperative: all who are registered there hold some, the older the more. */
export const shares = table('shares', CollectiveShareDto, () => pilotVillages.flatMap(({ code }, village) => {
  const price = prices[village]!
  const cooperative = cooperatives.all.find(({ collectiveCode }) => collectiveCode === code)!
  return people.filter(person => person.area === code && person.isCancellation === residence.registered).map((person) => {
    const count = 5 + Math.floor(person.age / 10)
    return {
      collectiveId: cooperative.collectiveId,
      collectiveName: cooperative.collectiveName,
      realName: person.realName,
      idCard: person.paperNumber,
      familyNo: person.familyNo,
      populationShares: (count * 0.65).toFixed(2),
      groupedAgeShares: (count * 0.35).toFixed(2),
      totalShares: String(count),
      perShareAmount: { value: String(price) },
      shareCapital: (count * price).toFixed(2),
      date: '2019-01-01&2048-12-31',
    }
  })
}))

const sharesOf = (id: string) => shares.all.filter(({ collectiveId }) => collectiveId?.value === id)
function sum(rows: CollectiveShareDto.AsObject[], field: 'totalShares' | 'shareCapital' | 'populationShares' | 'groupedAgeShares') {
  return rows.reduce((sum, row) => sum + Number(row[field]), 0)
}

function totals(id: string) {
  const cooperative = cooperatives.get(id)
  const rows = sharesOf(id)
  const [shareCount, shareMoneySum] = [sum(rows, 'totalShares'), sum(rows, 'shareCapital')]
  return {
    holderCount: new Set(rows.map(({ familyNo }) => familyNo)).size,
    personCount: rows.length,
    shareCount: Math.round(shareCount),
    shareMoney: shareCount ? Math.round(shareMoneySum / shareCount * 100) / 100 : 0,
    shareMoneySum: Math.round(shareMoneySum * 100) / 100,
    name: areaName(cooperative.collectiveCode),
    collectiveId: id,
  }
}

export default serve(collectiveService, {
  findVillageMessage: () => ({
    resultList: pilotVillages.flatMap(({ code }) => cooperatives.all.filter(({ collectiveCode }) => collectiveCode === code))
      .map(({ collectiveId }) => totals(collectiveId!.value)),
  }),
  findOneVillageMessage: ({ value }) => ({ resultList: [totals(value)] }),

  findShareRatio({ value }) {
    const rows = sharesOf(value)
    const [population, age] = [sum(rows, 'populationShares'), sum(rows, 'groupedAgeShares')]
    const percent = (part: number) => String(Math.round(part / (population + age) * 1000) / 10)
    return { resultList: rows.length ? [{ shareName: '劳龄股', shareRatio: percent(age) }, { shareName: '人口股', shareRatio: percent(population) }] : [] }
  },

  findPersonList({ value }, { user }) {
    user.need('qelt:person_manager:menu')
    const { collectiveCode } = cooperatives.get(value)
    // The county's overview shows town heads the other towns' cooperatives too.
    if (!user.is('towns'))
      user.within(collectiveCode)
    return { resultList: sharesOf(value).map(({ shareId, realName, totalShares, shareCapital }) => ({ shareId: shareId?.value, realName, totalShares, shareCapital })) }
  },
})
