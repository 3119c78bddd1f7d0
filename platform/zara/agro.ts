/*
 * Generates sample businesses for the pilot villages and serves them as a filtered page and as
 * counts for charts. The constants for scales and trades feed both the generator and the counts,
 * so a value added there reaches both. Phone numbers are concealed on the way out, depending on
 * the user, while the table keeps them in full.
 */
import { CountryVillageAgroDto } from '@proto/zara/agro-enterprise'
import { zaraService } from '@proto/zara/service'
import { at } from '../clock'
import { areaName, pilotVillages, villageId } from '../county'
import { people } from '../people'
import { concealed } from '../privacy'
import { randomFrom } from '../random'
import { serve } from '../serve'
import { table } from '../table'

/**
 * The order matters, because `operators` picks a scale by its position. Indexes 0, 9, 18 and so on
 * become 大型, and 1, 5, 13 and so on 中型. Index 9 would fit both rules, but the first one wins. Of
 * 45 businesses, 5 are large, 10 medium and 30 small.
 */
export const businessScales = ['大型', '中型', '小微企业']

const trades: Record<string, string[]> = {
  种植业: ['苹果种植基地', '蔬菜大棚', '荞麦种植合作社', '药材种植基地'],
  养殖业: ['肉牛养殖场', '生猪养殖场', '林下养鸡场'],
  农产品加工: ['粮油加工厂', '果品冷藏库', '豆腐坊'],
  乡村旅游: ['农家乐', '采摘园'],
  商贸服务: ['农资店', '农机服务队', '便民超市'],
}
export const businessTrades = Object.keys(trades)

const random = randomFrom(33)

/** The businesses in the pilot villages. */
export const operators = table('operators', CountryVillageAgroDto, () =>
  pilotVillages.flatMap(({ code, name }, village) => {
    // Both bounds are exclusive: ages 26 to 64. Each village needs at least one such person, or
    // there is no leader to read a name from. With fewer leaders than businesses, the modulo below
    // starts again at the first, who then leads several.
    const leaders = people.filter(person => person.area === code && person.age > 25 && person.age < 65)
    return Array.from({ length: village === 0 ? 45 : random.between(6, 18) }, (_, index) => {
      // Drawn before the name, whose ending must come from the same trade's list.
      const category = random.pick(businessTrades)
      const leader = leaders[index % leaders.length]!
      return {
        villageId: villageId(code),
        area: code,
        industryName: `${name}${leader.realName}${random.pick(trades[category]!)}`,
        industryCategory: category,
        industryLeader: leader.realName,
        leaderTel: leader.mobilePhone,
        businessScale: businessScales[index % 9 === 0 ? 0 : index % 4 === 1 ? 1 : 2],
        registerDate: at(`${random.between(2012, 2021)}-04-12`),
        state: '1',
      }
    })
  }))

/** Counts the businesses for each of these values. Values without any business are left out. */
function count(
  rows: CountryVillageAgroDto.AsObject[],
  field: 'area' | 'industryCategory' | 'businessScale',
  values: string[],
) {
  // Village codes become names through `areaName`; trades and scales have no area name and stand
  // for themselves. The counts are already text when the empty ones are dropped, hence the
  // comparison with '0'.
  return values
    .map(value => ({ name: areaName(value) || value, value: String(rows.filter(row => row[field] === value).length) }))
    .filter(({ value }) => value !== '0')
}

// Everybody may see the businesses, but only cadres may see the owners' phone numbers.
export default serve(zaraService, {
  findCountryVillageAgroPage(req, { user }) {
    const page = operators.page(req, {
      area: 'prefix',
      industryCategory: 'equal',
      industryLeader: 'contains',
      businessScale: 'equal',
    })
    // Copies the page and maps its rows instead of changing them in place.
    return user.isCadre ? page : { ...page, resultsList: page.resultsList.map(concealed) }
  },

  findCountryVillageAgroImageList({ area }) {
    // The prefix match lets the code of a larger area cover the villages in it.
    const rows = operators.find({ area }, { area: 'prefix' })
    return {
      villageListList: count(rows, 'area', pilotVillages.map(({ code }) => code)),
      typeListList: count(rows, 'industryCategory', businessTrades),
      scaleListList: count(rows, 'businessScale', businessScales),
    }
  },
})
