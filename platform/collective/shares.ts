import type { Person } from '../people'
import { CollectiveShareDto } from '@proto/collective'
import { collectiveService } from '@proto/collective/service'
import { areaName, COUNTY, pilotVillages } from '../county'
import { identityNumber } from '../identity-number'
import { people } from '../people'
import { serve } from '../serve'
import { table } from '../table'
import { cooperatives } from './cooperatives'

/** Households that hold shares, persons, shares and yuan a share, for each pilot village. */
const sizes = [
  [527, 856, 7180, 102.73],
  [378, 612, 5012, 404.9],
  [333, 540, 4480, 219],
  [307, 498, 3905, 406.12],
  [318, 515, 4120, 86.53],
  [300, 482, 3800, 55.5],
] as const

/** Who has moved away keeps his shares: more people hold some than live in the village. */
function movedAway(area: string, count: number, households: number): Pick<Person, 'realName' | 'paperNumber' | 'familyNo'>[] {
  return Array.from({ length: count }, (_, index) => ({
    realName: people[index * 7 % people.length]!.realName.slice(0, 1) + people[(index * 13 + 5) % people.length]!.realName.slice(1),
    paperNumber: identityNumber(COUNTY, `${1945 + index % 60}${String(1 + index % 12).padStart(2, '0')}${String(1 + index % 28).padStart(2, '0')}`, 500 + index % 499),
    familyNo: `${area.slice(6)}9${String(index % households).padStart(3, '0')}`,
  }))
}

/** Each holder's shares in his village's cooperative. */
export const shares = table('shares', CollectiveShareDto, () => pilotVillages.flatMap(({ code }, village) => {
  const [households, holders, total, price] = sizes[village]!
  const residents = people.filter(person => person.area === code).slice(0, holders)
  const settled = new Set(residents.map(person => person.familyNo)).size
  const cooperative = cooperatives.all.find(({ collectiveCode }) => collectiveCode === code)!
  return [...residents, ...movedAway(code, holders - residents.length, households - settled)].map((person, index) => {
    const count = Math.floor(total / holders) + (index < total % holders ? 1 : 0)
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
    const { collectiveCode } = cooperatives.get(value)
    // The county's overview shows town heads the other towns' cooperatives too.
    if (!user.is('towns'))
      user.within(collectiveCode)
    return { resultList: sharesOf(value).map(({ shareId, realName, totalShares, shareCapital }) => ({ shareId: shareId?.value, realName, totalShares, shareCapital })) }
  },
})
