/*
 * Searches parcels by form fields or by keyword. Both ways start from `parcelsOf`, so no search
 * goes beyond what the user may see, and end in `found`, which cuts out a page and adds the
 * totals. Simple conditions are in `filters`, whose keys are fields of the request; `wasPlanted`
 * handles year, crop and subsidy, which must hold for the same planting.
 */
import type { SearchResultReq } from '@proto/zara/land-search'
import type { Filters } from '../table'
import type { User } from '../users'
import type { Parcel } from './land'
import { zaraService } from '@proto/zara/service'
import { areaName, areas, COUNTY, placeName } from '../county'
import { serve } from '../serve'
import { pageOf } from '../table'
import { dictionary } from './dictionary'
import { areaOf, landTypes, parcelsOf, plantingOf, subsidyRates, sumArea } from './land'
import { shownTo } from './villagers'

const filters: Filters<SearchResultReq.AsObject, Parcel> = {
  // A range in mu, such as "0-50". If the user enters a minimum, the app sends a space after it: "10 -50" is 10 to 50.
  landArea(parcel, range) {
    // `Number` ignores the space and reads an empty text as 0, so "-50" means 0 to 50. Both limits
    // are included.
    const [from, to] = range.split('-').map(Number) as [number, number]
    return areaOf(parcel) >= from && areaOf(parcel) <= to
  },
  familyNo: ['equal', 'masterNo'],
  landType: 'equal',
  landLevel: 'equal',
  idCard: 'equal',
  // This rule and the next three don't look at the requested value: they can pick parcels that
  // have the feature, but not those without it.
  change: parcel => parcel.isChange,
  basic: parcel => parcel.isBase,
  dang: parcel => !!parcel.pawn,
  loan: parcel => !!parcel.loan,
}

/**
 * Whether the parcel had the requested crop and subsidy in the requested year. If the request has no year, the
 * latest one counts.
 */
function wasPlanted(parcel: Parcel, { year, plantType, sidyType }: SearchResultReq.AsObject) {
  // With a year, parcels that have no entry for it drop out, even if no crop or subsidy is
  // requested.
  const planting = plantingOf(parcel, year)
  return (!year || !!planting)
    && (!plantType || planting?.crop === plantType)
    && (!sidyType || planting?.subsidy === sidyType)
}

function found(user: User, rows: Parcel[], req: { curPage: number, pageSize: number }, year = '') {
  // Only the list is cut to a page. Count and size cover all rows, so 41 rows in pages of 20
  // report 41 parcels and 3 pages.
  const { resultsList, curPage, pageSize } = pageOf(rows, req)
  return {
    landListList: resultsList.map(parcel => ({
      ...shownTo(user, parcel),
      landId: parcel.landlId,
      landArea: parcel.landArea?.value,
      landOwner: parcel.realName,
      plantName: plantingOf(parcel, year)?.crop,
      villageName: areaName(parcel.area),
    })),
    landCount: rows.length,
    landArea: sumArea(rows),
    curPage,
    pageCount: Math.ceil(rows.length / pageSize),
  }
}

const options = (names: string[]) => names.map(name => ({ name, value: name }))
function entries(code: string) {
  return dictionary(code).map(({ dictCode, dictName }) => ({ name: dictName, value: dictCode }))
}

export default serve(zaraService, {
  findSearchType: (_, { user }) => ({
    areaListList: areas
      .filter(({ code }) => code.startsWith(user.area) && code.length > 6)
      .map(({ code }) => ({ name: placeName(code).replace(areaName(COUNTY), ''), value: code })),
    sidyListList: options(Object.keys(subsidyRates)),
    plantListList: entries('plant_type'),
    landTypeListList: options(Object.keys(landTypes)),
    landLevelListList: entries('land_grade'),
  }),

  findSearchResult(req, { user }) {
    // A search for a certain area, person or household covers everything the user may see. Any
    // other is limited to the areas that the user surveys.
    const isAimed = !!(req.area || req.idCard || req.familyNo)
    const rows = parcelsOf(user, req.area).where(parcel => isAimed || user.surveys(parcel.area)).find(req, filters)
    // Passes the year on, so that the list shows the crop of that year and not the latest one.
    return found(user, rows.filter(parcel => wasPlanted(parcel, req)), req, req.year)
  },

  findLandByKey(req, { user }) {
    const word = req.keyWord.trim()
    // The texts stay separate, so a keyword can't match across the end of one and the start of the
    // next.
    const texts = (parcel: Parcel) => [
      parcel.landName,
      parcel.landCode,
      parcel.landType,
      parcel.landLevel,
      parcel.realName,
      parcel.masterNo,
      placeName(parcel.area),
      plantingOf(parcel)?.crop ?? '',
    ]
    const matches = (parcel: Parcel) => texts(parcel).some(text => text.includes(word))
    // The limit to surveyed areas holds for every keyword search, as there is no area in it to aim
    // at.
    return found(user, parcelsOf(user).all.filter(parcel => user.surveys(parcel.area) && matches(parcel)), req)
  },
})
