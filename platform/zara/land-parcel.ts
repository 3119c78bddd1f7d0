/*
 * Shows, changes and exports single parcels. `parcelFor` guards the full sheet and both updates,
 * while `findLandDetailById` also answers other users, with fewer fields. Updates write straight
 * to the object from the `parcels` table, so searches and overviews see them without a further
 * step. That is why each update checks its input before the first assignment.
 */
import type { LandDetailExportReq } from '@proto/zara/land-parcel'
import type { Call } from '../serve'
import type { User } from '../users'
import type { Parcel } from './land'
import { Buffer } from 'node:buffer'
import { zaraService } from '@proto/zara/service'
import { dateText, now } from '../clock'
import { areaName, placeName } from '../county'
import { denied, Failure } from '../failure'
import { inChunks } from '../files'
import { done, serve } from '../serve'
import { nameIn } from './dictionary'
import { areaOf, parcels, parcelsOf, plantingOf, subsidyRates } from './land'
import { shownTo } from './villagers'

/** Returns a parcel. Refuses the call unless the user may see and change the parcel. */
function parcelFor(user: User, landId = '') {
  const parcel = parcels.get(landId)
  // Compares by identity: `parcelsOf` and `get` must hand out the same stored object, not copies.
  if (!parcelsOf(user).all.includes(parcel))
    throw denied()
  return parcel
}

const dayOf = (date?: { seconds: number }) => date ? dateText(date.seconds).slice(0, 10) : ''

/**
 * Each group of fields is spread in only if its data exists, as spreading undefined adds nothing.
 * Fallow land therefore has no crop fields, and a parcel that isn't let has no rent.
 */
function sheet(parcel: Parcel) {
  const { transfer, pawn, loan, plantings } = parcel
  const planting = plantingOf(parcel)
  // An empty subsidy has no rate, which leaves out the subsidy fields. A rate implies a planting,
  // so `planting!` holds below. For 3.2 mu at 67 yuan, `sidyMoney` is "214.40元".
  const rate = subsidyRates[planting?.subsidy ?? '']
  const area = areaOf(parcel)
  return {
    landName: parcel.landName,
    landArea: parcel.landArea?.value,
    landLevel: parcel.landLevel,
    villageName: areaName(parcel.area),
    basic: parcel.isBase,
    realName: parcel.realName,
    masterNo: parcel.masterNo,
    ...planting && {
      year: String(planting.year),
      plantName: planting.crop,
      plantType: parcel.plantType,
      plantDate: dayOf(parcel.plantDate),
      history: plantings.slice(1).map(({ year, crop }) => `${year}年${crop}`).join('，'),
    },
    ...rate && {
      sidyType: planting!.subsidy,
      sidyArea: `${area}亩`,
      sidyStand: `${rate}元/亩`,
      sidyMoney: `${(area * rate).toFixed(2)}元`,
    },
    ...transfer && {
      changeYear: String(transfer.years),
      changeMoney: `${transfer.price}元/亩·年`,
      changeIncome: `${(area * transfer.price).toFixed(2)}元/年`,
      changeTimes: String(transfer.times),
      changeHistory: `${transfer.since}年起流转`,
    },
    ...pawn && {
      dangName: `${areaName(parcel.area.slice(0, 9))}土地当铺`,
      dangMoney: `${pawn.money}元`,
      dangYear: String(pawn.years),
      dangIncome: `${(pawn.money * 0.05).toFixed(2)}元/年`,
    },
    ...loan && {
      loanMoney: `${loan.money}元`,
      loanType: '担保贷款',
      loanDate: loan.date,
    },
  }
}

/** Exports the parcels that match a query as a CSV file. */
function asFile({ req, fileName }: LandDetailExportReq.AsObject, { user }: Call) {
  // Starts from `parcelsOf`, so a file holds no parcels beyond those the user may see and change.
  const rows = parcelsOf(user, req?.areaCode)
    .find(req ?? {}, { idCard: 'equal', realName: 'contains', masterNo: 'equal', landCode: 'equal' })
    .map(parcel => [
      parcel.landCode,
      parcel.landName,
      parcel.landArea?.value,
      parcel.landType,
      parcel.landLevel,
      parcel.realName,
      placeName(parcel.area),
    ])
  // The titles must keep the order of the columns above.
  const text = [['地块编号', '地块名称', '面积（亩）', '地块类别', '地力等级', '所有者', '所属村庄'], ...rows]
    .map(row => row.join(','))
    .join('\r\n')
  // The byte order mark at the start lets spreadsheet programs recognise the text as UTF-8,
  // without which the Chinese titles may be garbled.
  return inChunks({ fileName: fileName || '地块.csv', contentType: 'text/csv', body: Buffer.from(`\uFEFF${text}`) })
}

export default serve(zaraService, {
  findLandDetailMess: ({ landId }, { user }) => sheet(parcelFor(user, landId)),

  /**
   * Everybody may see the land itself, because it may be offered to them for rent. Only the holder's household and the
   * area's cadres also see who holds it.
   */
  findLandDetailById(id, { user }) {
    // Doesn't go through `parcelFor`, which would refuse users who don't hold the parcel.
    const parcel = parcels.get(id)
    const { landlId, area, landName, landType, landArea, landLevel, isBase, soilsType } = parcel
    return parcelsOf(user).all.includes(parcel)
      ? shownTo(user, parcel)
      : { landlId, area, landName, landType, landArea, landLevel, isBase, soilsType }
  },

  updateLandDetailMess({ landId, landArea, landLevel }, { user }) {
    const parcel = parcelFor(user, landId)
    // The request has the code and the parcel stores the name: "1" becomes 一等地. An unknown code
    // gives an empty name, which is refused below. Without a code the old level stays.
    const level = landLevel ? nameIn('land_grade', landLevel) : parcel.landLevel
    // Accepts plain decimals above zero, such as "3" or "3.25", and refuses "0", "-5" and "1e3".
    // An empty size keeps the old one.
    if (landArea && !(/^\d+(?:\.\d+)?$/.test(landArea) && Number(landArea) > 0))
      return { code: '400', message: '土地面积不正确' }
    if (!level)
      return { code: '400', message: '地力等级不正确' }
    parcel.landArea = { value: landArea || parcel.landArea!.value }
    parcel.landLevel = level
    return done()
  },

  /** Stores a parcel's crop for a year, in place of that year's old entry. `plantName` is the crop's code or name. */
  saveLandPlant({ landlId, year, plantName }, { user }) {
    const parcel = parcelFor(user, landlId?.value)
    // A name isn't found as a code, so it is taken as it is: "02" and "玉米" both store 玉米.
    const crop = nameIn('plant_type', plantName) || plantName
    if (!crop)
      throw new Failure(3, '请选择种植作物')
    // Next year is allowed, for planning ahead. A year left at 0 is refused too.
    if (year < 1980 || year > new Date(now()).getFullYear() + 1)
      throw new Failure(3, '请选择年度')
    // Must be read before `plantings` is replaced, or the comparison below would see the new crop
    // twice.
    const former = plantingOf(parcel)
    const same = plantingOf(parcel, String(year))
    // An old entry for the year passes on its subsidy, while its crop is overwritten. The sort
    // keeps the latest year first, which `plantingOf` relies on to find the current crop.
    parcel.plantings = [
      { subsidy: '', ...same, year, crop },
      ...parcel.plantings.filter(planting => planting !== same),
    ].sort((a, b) => b.year - a.year)
    // If the latest crop has changed, clear the variety and the sowing date, because they belong to the former crop.
    if (plantingOf(parcel)!.crop !== former?.crop) {
      // Not reached when an older year is corrected, or when the new year has the same crop as the
      // one before.
      parcel.plantType = ''
      parcel.plantDate = undefined
    }
    return done(parcel, '保存成功')
  },

  exportLandDetail: asFile,
  printLandDetail: asFile,
  downloadLandDetail: asFile,
})
