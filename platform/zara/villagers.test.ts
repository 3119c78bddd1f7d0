/*
 * Tests the register through its service calls: who may see whom, what makes a household, how the
 * filters work and what saving keeps or refuses. The accounts `test1` to `test4` belong to a
 * county leader, a town head, a village head and a villager. Several tests overwrite records in
 * the tables directly and then compare the replies with those from before.
 */
import { reportType } from '@codes/plague'
import { PlaguePromiseClient, YqClockFamilyReq, YqPerson } from '@proto/plague'
import { UUIDValue } from '@proto/types'
import { AddPersonMessageReq, CountryFarmer, CountryFarmerReq, FarmerListReq, SearchResultReq, ZaraPromiseClient } from '@proto/zara'
import { afterAll, beforeEach, expect, it } from 'vitest'
import { startPlatform } from '../testing'
import { accountOf } from '../users'
import { parcels } from './land'
import { villagerOf, villagers } from './villagers'

const { platform, as, close } = await startPlatform()
const village = '990121100201'

// Tests change household numbers and add people, so each one has to start from fresh data.
beforeEach(platform.reset)
afterAll(close)

/**
 * Counts only registered people, because the request is always limited to "1". The request passed
 * in is changed by this.
 */
const count = async (name: string, req = new CountryFarmerReq()) => (await as(name, ZaraPromiseClient).findCountryFarmerPage(req.setIsCancellation('1'))).getRecordCount()

it('shows cadres the people in their area, and villagers their household', async () => {
  const county = await count('test1')
  const town = await count('test2')
  const own = await count('test3')
  expect(county).toBeGreaterThan(town)
  expect(town).toBeGreaterThan(own)
  // A villager sees just their own household, which has four members.
  expect(await count('test4')).toBe(4)
  // A county leader who selects the village must get the same number as its head.
  expect(await count('test1', new CountryFarmerReq().setAreaCode(village))).toBe(own)
  // Asking for another village is refused instead of giving an empty list.
  await expect(count('test3', new CountryFarmerReq().setAreaCode('990121100202'))).rejects.toMatchObject({ code: 7 })
  // The person at this position must live outside the household of `test4`.
  const neighbour = villagers.all.at(30)!.farmerId!.value
  await expect(as('test4', ZaraPromiseClient).findCountryFarmerById(UUIDValue.of(neighbour))).rejects.toMatchObject({ code: 7 })
})

it('tells households with the same number in different villages apart', async () => {
  // Compares the number alone, which is enough as long as no other village uses it. The first
  // expectation below confirms that.
  const household = villagers.all.filter(({ familyNo }) => familyNo === villagerOf(accountOf('test4'))!.familyNo)
  const other = villagers.all.find(({ area }) => area === '990121100202')!
  const register = as('test4', ZaraPromiseClient)
  // Collects four figures that depend on households: people visible, family members for the health
  // report, parcels of land and households in all pilot villages.
  const figures = async () => [
    await count('test4'),
    (await as('test4', PlaguePromiseClient).findYqClockFamilyList(new YqClockFamilyReq())).getResultsList().length,
    (await register.findSearchResult(new SearchResultReq())).getLandCount(),
    (await register.findPeopleStatistics(new FarmerListReq())).getFNum(),
  ]
  const before = await figures()
  expect(before.slice(0, 2)).toEqual([household.length, household.length])
  // Gives a household in the other village the same number, and then all the land there too. If
  // any call compared only the number, its figure would grow.
  villagers.all.filter(({ familyNo }) => familyNo === other.familyNo).forEach(member => member.familyNo = household[0]!.familyNo)
  parcels.all.filter(({ area }) => area === other.area).forEach(parcel => parcel.masterNo = household[0]!.familyNo)
  expect(await figures()).toEqual(before)
})

it('does not count villagers as one household who all have "无" as their household number, and still shows them their own land', async () => {
  const landCount = async () => (await as('test4', ZaraPromiseClient).findSearchResult(new SearchResultReq())).getLandCount()
  const ownLand = await landCount()
  // The whole village now shares a text that means "none". Treating it as a number would merge
  // everybody into one household.
  villagers.all.filter(({ area }) => area === village).forEach(villager => villager.familyNo = '无')
  parcels.all.filter(({ area }) => area === village).forEach(parcel => parcel.masterNo = '无')
  // Without a household number, only the villager's own record is left.
  expect(await count('test4')).toBe(1)
  expect((await as('test4', PlaguePromiseClient).findYqClockFamilyList(new YqClockFamilyReq())).getResultsList().length).toBe(1)
  // Land must still be found although `masterNo` no longer identifies a household.
  expect(await landCount()).toBe(ownLand)
})

it('shows a town head who lives in another town their household, but nobody else there', async () => {
  // The area is the head's home village, which lies outside the town they look after.
  const { area, familyNo } = villagerOf(accountOf('test2'))!
  const household = villagers.all.filter(villager => villager.familyNo === familyNo && villager.isCancellation === '1')
  expect(await count('test2', CountryFarmerReq.from({ areaCode: area }))).toBe(household.length)
})

it('filters people by age, date of birth, sex, education and the checkboxes of the filter', async () => {
  const rows = async (req: CountryFarmerReq) => (await as('test3', ZaraPromiseClient).findCountryFarmerList(req)).toObject().resultsList
  // Both limits are included, and the comparison of sets also requires at least one person of each
  // age.
  expect(new Set((await rows(new CountryFarmerReq().setBrithSection('18,19'))).map(({ age }) => age))).toEqual(new Set([18, 19]))
  // A hyphen in the range makes it a range of dates instead of ages.
  const born = (await rows(new CountryFarmerReq().setBrithSection('1960-01-01,1980-12-31')))[0]!
  // Characters 7 to 10 of the identity number are the year of birth, so this accepts the 1960s to
  // the 1980s.
  expect(born.paperNumber.slice(6, 10)).toMatch(/^19[678]/)
  const women = await rows(new CountryFarmerReq().setSex('2').setWhcd('60'))
  expect(women.length).toBeGreaterThan(0)
  // Pages send different codes for women and either the code or the name of the education. Both
  // forms must select the same people.
  expect(await rows(new CountryFarmerReq().setSex('0').setWhcd('高中'))).toEqual(women)
  const heads = await rows(new CountryFarmerReq().setMultipleChoice('2,4'))
  expect(heads.length).toBeGreaterThan(0)
  // Ticked boxes narrow the list together: each person must be a head of household and have
  // medical insurance.
  expect(heads.every(({ relationShip, isMedicalInsurance }) => relationShip === '01' && isMedicalInsurance === '1')).toBe(true)
  // Box 6 asks for people removed from the register and overrides the "1" in the same request.
  expect((await rows(new CountryFarmerReq().setMultipleChoice('6').setIsCancellation('1'))).every(({ isCancellation }) => isCancellation === '2')).toBe(true)
})

it('lets county leaders edit villagers, but only village heads add new ones', async () => {
  const leader = as('test1', ZaraPromiseClient)
  // Picks somebody with an identity type, so that the empty one after saving proves that the form
  // can clear it.
  const stored = (await leader.findCountryFarmerList(new CountryFarmerReq().setAreaCode(village).setIdentityType('04'))).getResultsList()[0]!
  // The form gives only the county as the area, so the stored village has to be kept.
  const form = new CountryFarmer().setFarmerId(stored.getFarmerId()).setArea('990121').setRealName('王新民').setPaperNumber('990121195003070018')
  const saved = (await leader.saveCountryFarmer(form)).getResult()!.toObject()
  // Gender and date of birth follow from the new number: "19500307" is the birthday, and the odd
  // 17th digit means a man. House number and account are not in the form and keep their values.
  expect(saved).toMatchObject({ realName: '王新民', area: village, gender: '1', birthDate: { seconds: new Date('1950-03-07T00:00').getTime() }, identityType: '', houseNo: stored.getHouseNo(), userId: stored.getUserId() })

  const addition = new CountryFarmer().setRealName('赵小雨').setPaperNumber('990121201003070028').setArea('990121')
  // The leader may update villagers but lacks the permission to add them.
  await expect(leader.saveCountryFarmer(addition)).rejects.toMatchObject({ code: 7 })
  const before = await count('test3')
  // `setArea` changes the form itself, so the last call below sends the village too.
  expect((await as('test3', ZaraPromiseClient).saveCountryFarmer(addition.setArea(village))).getCode()).toBe('200')
  expect(await count('test3')).toBe(before + 1)
  await expect(as('test4', ZaraPromiseClient).saveCountryFarmer(addition)).rejects.toMatchObject({ code: 7 })
})

// Each row has the name and number as stored, then as searched. They differ in the kind of dot,
// the case of the final "x" or a wide space within the name.
it.each([
  ['阿依古丽•买买提', '99012119800101001x', '阿依古丽·买买提', '99012119800101001X'],
  ['阿依古丽·买买提', '99012119800101001X', '阿依古丽.买买提', '99012119800101001x'],
  ['欧　阳', '990121198001010029', '欧阳', '990121198001010029'],
])('finds "%s", %s in the register as "%s", %s', async (realName, paperNumber, searchedName, searchedNumber) => {
  const head = as('test3', ZaraPromiseClient)
  const form = CountryFarmer.from({ realName, paperNumber, area: village })
  await head.saveCountryFarmer(form)
  // Searches by name alone and by number alone. Each must find exactly one person, in the stored
  // spelling.
  for (const search of [{ name: searchedName }, { idCard: searchedNumber }])
    expect((await head.findCountryFarmerPage(CountryFarmerReq.from(search))).toObject().resultsList).toMatchObject([{ realName, paperNumber }])
  // The other spelling of the number must count as the same one, so a second entry is refused.
  await expect(head.saveCountryFarmer(form.setPaperNumber(searchedNumber))).rejects.toMatchObject({ message: '该身份证号已登记' })
  // Other services look people up in the register as well and must accept the same variants.
  const traveller = YqPerson.from({ realName: searchedName, idCard: searchedNumber, reportType: reportType.return })
  expect((await as('test4', PlaguePromiseClient).addReportPerson(traveller)).toObject()).toMatchObject({ code: '200' })
  const person = AddPersonMessageReq.from({ realName: searchedName, idCard: searchedNumber })
  expect((await as('test5', ZaraPromiseClient).addPersonMessage(person)).toObject()).toMatchObject({ isSuccess: true })
})
