/*
 * Tests the land queries and updates through real clients against a started platform. The tests
 * share that platform, and a reset before each one undoes what an earlier one has stored. They
 * compare replies with each other more than with fixed figures, because the parcels are generated.
 */
import { UUIDValue } from '@proto/types'
import { CountyLandBasicReq, CountyLandMessReq, LandDetailMessReq, LandPlant, SearchResultReq, VillageLandMessReq, ZaraPromiseClient } from '@proto/zara'
import { afterAll, beforeEach, expect, it } from 'vitest'
import { startPlatform } from '../testing'

const { platform, as, close } = await startPlatform()
const village = '990121100201'
let leader: ZaraPromiseClient

beforeEach(() => {
  platform.reset()
  leader = as('test1', ZaraPromiseClient)
})
afterAll(close)

const search = async (request: SearchResultReq, client = leader) => (await client.findSearchResult(request)).toObject()

it('shows the same sizes of land in overviews and search results', async () => {
  const figures = (await leader.findVillageLandMess(new VillageLandMessReq().setArea(village))).toObject()
  // Creates a new request each time, because the setters change the message they are called on and
  // a condition would carry over to the next search.
  const inVillage = () => new SearchResultReq().setArea(village)
  expect(figures.landSumArea).toBe((await search(inVillage())).landArea)
  expect(figures.landChangeArea).toBe((await search(inVillage().setChange(1))).landArea)
  expect(figures.landInfoArea).toBe((await search(inVillage().setDang(1))).landArea)
  // Overview and search select their parcels in different ways, so equal sums show that both count
  // the same land for each crop.
  for (const { plantType, plantArea } of figures.planttypelistList)
    expect((await search(inVillage().setPlantType(plantType))).landArea).toBe(plantArea)

  const pilots = (await leader.findCountyLandMess(new CountyLandMessReq().setArea('990121'))).toObject()
  // Without an area the figures cover the pilot villages, which must equal the pilot villages
  // found under the county's code.
  expect((await leader.findCountyLandBasic(new CountyLandBasicReq())).getLandSumArea()).toBe(pilots.landSumArea)
  expect(pilots.changelistList.find(({ villageName }) => villageName === '柳湾村')!.landChangeArea).toBe(figures.landChangeArea)
})

it('finds parcels by their size, or by their crop in a given year', async () => {
  // Has the space that the app sends after a minimum.
  const small = await search(new SearchResultReq().setLandArea('2 -5'))
  // Makes sure that the list isn't empty, as `every` would then pass without checking anything.
  expect(small.landCount).toBeGreaterThan(20)
  expect(small.landListList.every(({ landArea }) => Number(landArea) >= 2 && Number(landArea) <= 5)).toBe(true)
  const maize = await search(new SearchResultReq().setYear('2019').setPlantType('玉米'))
  // Shows that the list names the crop of 2019. With the latest crop instead, other names would
  // turn up.
  expect(new Set(maize.landListList.map(({ plantName }) => plantName))).toEqual(new Set(['玉米']))
  expect(maize.landCount).not.toBe((await search(new SearchResultReq().setPlantType('玉米'))).landCount)
})

it('lets villagers change only the land of their own household', async () => {
  const villager = as('test4', ZaraPromiseClient)
  const own = (await search(new SearchResultReq(), villager)).landListList[0]!
  const { landListList } = await search(new SearchResultReq().setArea(village))
  // Found by the leader, because the villager's own search wouldn't return a neighbour's parcel.
  const neighbours = landListList.find(({ landOwner }) => landOwner !== own.landOwner)!

  // "06" is the code of 苹果. The year 2022 is later than the generated plantings, so it becomes the
  // current crop.
  const plant = (land: typeof own) => villager.saveLandPlant(new LandPlant().setLandlId(UUIDValue.of(land.landId!.value)).setPlantName('06').setYear(2022))
  const grade = (land: typeof own) => villager.updateLandDetailMess(new LandDetailMessReq().setLandId(land.landId!.value).setLandLevel('1'))
  // The same two requests succeed here first, so the refusals below are due to the parcel and not
  // to the values sent.
  await plant(own)
  await grade(own)
  // Compares the whole entry: apart from crop and level, nothing in it may have changed.
  expect((await search(new SearchResultReq().setPlantType('苹果').setLandLevel('一等地'), villager)).landListList).toContainEqual({ ...own, plantName: '苹果', landLevel: '一等地' })
  // 7 is the gRPC status for a denied permission.
  await expect(plant(neighbours)).rejects.toMatchObject({ code: 7 })
  await expect(grade(neighbours)).rejects.toMatchObject({ code: 7 })
})
