import { residence, yes } from '@codes/zara'
import { zaraService } from '@proto/zara/service'
import { isPilot, pilotVillages } from '../county'
import { serve } from '../serve'
import { committeeFigures } from './party'
import { villagers } from './villagers'

/** The registered people of an area, or of all pilot villages if `area` is empty. */
function populationOf(area: string) {
  const isInside = area ? (code: string) => code.startsWith(area) : isPilot
  return villagers.all.filter(villager => villager.isCancellation === residence.registered && isInside(villager.area))
}

/** The number of households. Villages may use the same household numbers. */
function householdsOf(people: { familyNo: string, area: string }[]) {
  return new Set(people.map(({ area, familyNo }) => `${area} ${familyNo}`)).size
}

/** Whether a person is able to work. If the register has no entry about it, everybody from 18 to 64 counts as able. */
function canWork({ age, isPower }: { age: number, isPower: string }) {
  return isPower ? isPower === yes : age >= 18 && age < 65
}

/** The upper limit and the name of each age group. The app adds "岁" to the name. */
const ageBands = [[25, '≤25'], [35, '26-35'], [45, '36-45'], [55, '46-55'], [Infinity, '≥56']] as const

/**
 * Counts the people in an area who are able to work, by age group. Includes empty groups, because the charts need the
 * same groups for every village.
 */
function labourOf(area: string) {
  const ages = populationOf(area).filter(canWork).map(({ age }) => age)
  return ageBands.map(([to, name], index) => ({
    name,
    count: ages.filter(age => age <= to && age > (ageBands[index - 1]?.[0] ?? -1)).length,
  }))
}

export default serve(zaraService, {
  findPeopleStatistics({ villageId }) {
    const people = populationOf(villageId)
    return {
      fNum: householdsOf(people),
      pNum: people.length,
      dyNum: people.filter(({ politicStatus }) => politicStatus === '01').length,
      ...committeeFigures(villageId),
    }
  },

  findVillageInfoNum({ villageId }) {
    const people = populationOf(villageId)
    return {
      fnum: householdsOf(people),
      pnum: people.length,
      dbnum: householdsOf(people.filter(({ isDb }) => isDb === '1')),
      wbnum: householdsOf(people.filter(({ isWb }) => isWb === '1')),
    }
  },

  findCountryFarmerImageList: ({ areaCode }) =>
    ({ farmerimageListList: labourOf(areaCode).map(({ name, count }) => ({ name, value: String(count) })) }),

  findCountryPieChartList: () => ({
    pieChartList: pilotVillages.map(({ code, name }) => ({
      villageId: code,
      villageName: name,
      villagePeopleNum: populationOf(code).length,
    })),
  }),

  findCountryLineChartList: () => ({
    listList: pilotVillages.map(({ code, name }) => ({
      villageId: code,
      villageName: name,
      agelistList: labourOf(code).map(({ name, count }) => ({ ageName: name, peopleNum: count })),
    })),
  }),
})
