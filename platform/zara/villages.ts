import type { User } from '../users'
import { imageCategory } from '@codes/zara'
import { zaraService } from '@proto/zara/service'
import { CountryVillageBaseDto } from '@proto/zara/village'
import { CountryVillageFacilitiesDto } from '@proto/zara/village-facilities'
import { CountryVillageImageDto } from '@proto/zara/village-image'
import { areaName, areas, COUNTY, positionOf, PROVINCE, villageId, villages } from '../county'
import { denied, Failure } from '../failure'
import { picture } from '../files'
import { randomFrom } from '../random'
import { done, serve } from '../serve'
import { table } from '../table'
import { businessScales, businessTrades, operators } from './agro'
import { committeeFigures } from './party'

const landscapes = ['地处黄土丘陵，梁峁起伏', '依山傍水，地势平缓', '三面环山，一面临河', '位于川道地带，水利条件较好']
const products = ['苹果、小麦', '玉米、荞麦', '蔬菜、马铃薯', '中药材、胡麻']

/** The profiles of the county, its towns and its villages. */
const places = table('places', CountryVillageBaseDto, () => {
  const random = randomFrom(915)
  return areas.filter(({ code }) => code.startsWith(COUNTY)).map(({ code, name }) => {
    const position = positionOf(code)
    const above = areaName(code.slice(0, { 6: 4, 9: 6, 12: 9 }[code.length]))
    return {
      villageId: villageId(code),
      area: code,
      villageName: name,
      trafficInfo: `${name}位于${above}${random.pick(['东', '南', '西', '北'])}部，距${above}中心${random.between(3, 18)}公里，${random.pick(['县道穿境而过', '省道从旁经过', '通村公路全部硬化'])}，每天有班车往返。`,
      basicInfo: `${name}${random.pick(landscapes)}，以种植${random.pick(products)}为主，近年来发展设施农业和乡村旅游，群众收入稳步增长。`,
      historyInfo: code.length === 12 ? `${name}建村已有${random.between(2, 6)}百余年，村中保存着古槐、老戏台和传统剪纸手艺。` : '',
      rewardInfo: code.length === 12 ? `${random.between(2016, 2020)}年被评为县级文明村。` : '',
      latitude: { value: position.latitude },
      longitude: { value: position.longitude },
      picUrl: picture(name),
    }
  })
})

/** The public facilities of each village. The second has no rubbish collection point: its profile leaves out 垃圾点. */
export const facilities = table('facilities', CountryVillageFacilitiesDto, () => {
  const random = randomFrom(917)
  return villages.map(({ code }, index) => ({
    villageId: villageId(code),
    area: code,
    highwayLong: random.between(12, 96) / 10,
    stationCount: random.between(1, 4),
    streetlightCount: random.between(20, 160),
    cemeraCount: random.between(4, 30),
    clinecCount: random.between(1, 2),
    bankCount: 1,
    schoolCount: 1,
    culturalCount: 1,
    wcCount: random.between(2, 9),
    sewageCount: random.between(1, 3),
    rubbishCount: index === 1 ? 0 : random.between(3, 12),
    wellCount: random.between(1, 5),
    cisternCount: random.between(1, 6),
  }))
})

const photo = (area: string, imageCategory: string, imgSrc: string) => ({ area, imageCategory, imgSrc })

/** Pictures of the villages and of their awards. The last village has none: its profile page shows "暂无" under 村容村貌. */
export const photos = table('village-photos', CountryVillageImageDto, () =>
  villages
    .slice(0, -1)
    .flatMap(({ code, name }) => [
      ...['村口', '文化广场', '田园', '新居'].map(scene => photo(code, imageCategory.village, picture(name + scene))),
      ...['文明村奖牌', '先进集体奖状'].map(honour => photo(code, imageCategory.honour, picture(name + honour))),
    ]))

function placeOf(area: string) {
  const place = places.all.find(place => place.area === area)
  if (!place)
    throw new Failure(5, '没有找到该村的资料')
  return place
}

/** Refuses the call if the user may not change the profile of this area. */
function needsRight(user: User, area: string) {
  user.need('qelt:village_profile:update')
  if (!area || user.within(area) !== area)
    throw denied()
}

const counts = [
  'highwayLong',
  'stationCount',
  'streetlightCount',
  'cemeraCount',
  'clinecCount',
  'bankCount',
  'schoolCount',
  'culturalCount',
  'wcCount',
  'sewageCount',
  'rubbishCount',
  'wellCount',
  'cisternCount',
] as const

/** Sums up the facilities of all villages in an area. */
function facilitiesOf(area: string) {
  const rows = facilities.all.filter(row => row.area.startsWith(area))
  return Object.fromEntries(
    counts.map(name => [name, Number(rows.reduce((sum, row) => sum + row[name], 0).toFixed(2))]),
  )
}

function industryOf(area: string) {
  const rows = operators.all.filter(operator => operator.area.startsWith(area))
  const count = (field: 'industryCategory' | 'businessScale', names: string[]) =>
    names.map(name => ({ industrycategory: name, businenumber: rows.filter(row => row[field] === name).length }))
  return {
    businessentitydtosList: count('industryCategory', businessTrades).filter(({ businenumber }) => businenumber),
    // The app identifies each size by its position in the list, so include sizes without any business.
    businessscaledtosList: count('businessScale', businessScales),
  }
}

export default serve(zaraService, {
  // Sorted by code, so that the requested area comes before those below it: the app shows only the first.
  findCountryVillageBaseList: req => places.page(req, { area: 'prefix' }, 'area'),

  findMoodProfile({ area }) {
    // The province has no profile of its own. Its officials see the totals of its villages.
    const place = area === PROVINCE ? undefined : placeOf(area)
    const { lwNum, cdzbNum, cwwyNum } = committeeFigures(area)
    return {
      ...place,
      villageId: place?.villageId!.value,
      latitude: place?.latitude?.value,
      longitude: place?.longitude?.value,
      czCount: lwNum,
      partyMemberCount: cdzbNum,
      countPartyMemberCount: cwwyNum,
      ...facilitiesOf(area),
      ...industryOf(area),
      // The app sends this id back when it changes the facilities. Only set for villages: towns and the county have no
      // facilities of their own.
      villageIduuid: place && facilities.peek(place.villageId) && place.villageId,
    }
  },

  findCountryVillageImageList: ({ countryvillageimagedto }) =>
    photos.list({ area: countryvillageimagedto?.area }, { area: 'equal' }, 'imageOrder'),

  updateCountryVillageBase(req, { user }) {
    needsRight(user, req.area)
    const { villageId } = placeOf(req.area)
    const { trafficInfo, basicInfo, historyInfo, rewardInfo, picUrl, latitude, longitude } = req
    const position = latitude && longitude
      ? { latitude: { value: String(latitude) }, longitude: { value: String(longitude) } }
      : {}
    places.save({ villageId, trafficInfo, basicInfo, historyInfo, rewardInfo, picUrl, ...position }, [
      'trafficInfo',
      'basicInfo',
      'historyInfo',
      'rewardInfo',
      'picUrl',
    ])

    // The form always sends all pictures of the village and of its awards, so they replace the stored ones.
    photos.delete(photos.where({ area: req.area }).all.map(photo => photo.imageId))
    const sent = [[imageCategory.village, req.rmImages], [imageCategory.honour, req.ryImages]] as const
    for (const [category, paths] of sent)
      paths.split(',').filter(Boolean).forEach(path => photos.add(photo(req.area, category, path)))
    return done(undefined, '保存成功')
  },

  updateCountryVillageFacilities(req, { user }) {
    const stored = facilities.get(req.villageId)
    needsRight(user, stored.area)
    // The form sends all counts, so they can be changed to 0. It sends no yes/no fields: keep their stored values.
    facilities.save(
      { villageId: req.villageId, ...Object.fromEntries(counts.map(name => [name, req[name]])) },
      [...counts],
    )
    return done()
  },
})
