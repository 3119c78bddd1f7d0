/*
 * Computes land statistics for the county, an area's pilot villages or a single area. Each query
 * selects parcels by area code with `landIn` and passes the same rows to `totals`, `byType` and
 * `byCrop`, so that the figures in one reply agree. They are computed anew from the parcels on
 * each call, and edits show at once.
 */
import type { Parcel } from './land'
import { zaraService } from '@proto/zara/service'
import { pilotVillages } from '../county'
import { serve } from '../serve'
import { parcels, plantingOf, sumArea } from './land'

/** Adds up the sizes of the parcels by type of land or by crop, the largest total first. */
function shares(rows: Parcel[], kindOf: (parcel: Parcel) => string | undefined) {
  // Rows without a kind are left out, so fallow land counts in no crop and the shares by crop can
  // add up to less than the total.
  const kinds = [...new Set(rows.map(kindOf))].filter(kind => kind !== undefined)
  // The areas are texts such as "9.00" and "10.00", which would sort wrongly without the
  // conversion to numbers.
  return kinds
    .map(name => ({ name, area: sumArea(rows.filter(row => kindOf(row) === name)) }))
    .sort((a, b) => Number(b.area) - Number(a.area))
}

function byType(rows: Parcel[]) {
  return shares(rows, row => row.landType).map(({ name, area }) => ({ landType: name, landArea: area }))
}
function byCrop(rows: Parcel[]) {
  return shares(rows, row => plantingOf(row)?.crop).map(({ name, area }) => ({ plantType: name, plantArea: area }))
}

function totals(rows: Parcel[]) {
  const landSumArea = sumArea(rows)
  const landChangeArea = sumArea(rows.filter(row => row.isChange))
  // The ratio is a fraction, not a percentage: 30.00 of 120.00 mu gives "0.2500". Without any land
  // the divisor becomes 1 and the ratio "0.0000" instead of NaN.
  return {
    landSumArea,
    landConfirmArea: sumArea(rows.filter(row => row.isConfirmed)),
    landPlantArea: sumArea(rows.filter(row => plantingOf(row))),
    landChangeArea,
    landChangeRatio: (Number(landChangeArea) / (Number(landSumArea) || 1)).toFixed(4),
  }
}

/**
 * An area code begins with the code of the area around it, so a prefix selects a village, a town
 * or the whole county.
 */
const landIn = (area: string) => parcels.all.filter(parcel => parcel.area.startsWith(area))

export default serve(zaraService, {
  // Without an area, returns the figures of the pilot villages: the app shows them under "试点村数据展示".
  findCountyLandBasic({ area }) {
    const rows = area ? landIn(area) : pilotVillages.flatMap(({ code }) => landIn(code))
    return { ...totals(rows), resultsList: byType(rows) }
  },

  findCountyLandMess({ area }) {
    // Land outside the pilot villages is not counted here, even if it lies in the requested area.
    const pilots = pilotVillages.filter(({ code }) => code.startsWith(area))
    const rows = pilots.flatMap(({ code }) => landIn(code))
    return {
      ...totals(rows),
      changelistList: pilots.map(({ code, name }) => ({ villageName: name, ...totals(landIn(code)) })),
      plantlistList: byCrop(rows),
      villagelistList: pilots.map(({ code, name }) => ({ villageName: name, villageArea: code })),
    }
  },

  findVillageLandMess({ area }) {
    // Counts all land in the area, pilot village or not. `landInfoArea` below is the size of the
    // pawned parcels.
    const rows = landIn(area)
    return {
      ...totals(rows),
      landInfoArea: sumArea(rows.filter(row => row.pawn)),
      landtypelistList: byType(rows),
      planttypelistList: byCrop(rows),
    }
  },
})
