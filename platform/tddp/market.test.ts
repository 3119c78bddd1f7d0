/*
 * Checks the rules of the land market through its service, called as different users, and compares
 * the replies with the stored records. The tests prepare a state by changing stored rows directly,
 * which works because tables hand out the records themselves. The reset before each test undoes
 * this, so no test sees another's changes.
 */
import { TddpLandDemand, TddpPromiseClient, TddpSupplyInfo } from '@proto/tddp'
import { Empty, StringValue } from '@proto/types'
import { afterAll, beforeEach, expect, it } from 'vitest'
import { DAY } from '../clock'
import { startPlatform } from '../testing'
import { accountOf } from '../users'
import { parcels } from '../zara/land'
import { offers } from './offers'
import { wishes } from './wishes'

const { as, platform, close } = await startPlatform()
beforeEach(() => platform.reset())
afterAll(close)

const market = (name: string) => as(name, TddpPromiseClient)
const [publisher, other] = ['村民（二）', 'test4']

it.each([
  ['0', '1', other, true],
  ['0', '1', publisher, false],
  ['0', '2', publisher, false],
  ['1', '1', other, false],
  ['1', '0', other, false],
  ['1', '2', other, false],
  ['1', '0', publisher, true],
  ['1', '2', publisher, true],
  ['2', '1', other, false],
  ['2', '0', publisher, false],
])('a land request (0 open, 1 answered, 2 agreed) can be changed from %s to %s by %s: %s', async (from, to, who, isMoved) => {
  // This sets the starting state without the service's checks. `wish` stays the stored record, so
  // it shows afterwards whether the call changed it.
  const wish = Object.assign(wishes.all[0]!, { landState: from })
  const reply = await market(who).updateTddpLandDemand(TddpLandDemand.from({ landDemandId: wish.landDemandId, landState: to }))
  expect([reply.getCode() === '200', wish.landState]).toEqual([isMoved, isMoved ? to : from])
})

it('lets users offer only their own parcels for which nobody has asked, and change or delete only their own offers and land requests', async () => {
  const own = parcels.all.filter(({ realName, area }) => realName === accountOf('test4').realName && area === accountOf('test4').areaCode)
  // Years and price are valid here, so a refusal can only come from the parcel's owner or from an
  // earlier offer.
  const offer = (who: string, at: number) => market(who).addTddpSupplyInfo(TddpSupplyInfo.from({ landId: own[at]!.landlId!.value, transferYears: 2, unitPrice: 600 }))
  const refusals = [
    await offer('test3', 2),
    await offer('test4', 0),
    await market('test3').updateTddpSupplyInfo(TddpSupplyInfo.from({ landSupplyId: offers.all.at(-1)!.landSupplyId, landState: '2' })),
    await market('test3').deleteTddpLandDemand(StringValue.of(wishes.all.at(-1)!.landDemandId)),
  ]
  expect(refusals.map(reply => reply.getCode())).toEqual(['400', '400', '400', '400'])
})

it('replaces an open offer by a new one for the same parcel, but not after somebody has asked for it', async () => {
  const { landlId, area } = parcels.all.filter(({ realName }) => realName === accountOf('test4').realName)[2]!
  const offer = async (unitPrice: number) => (await market('test4').addTddpSupplyInfo(TddpSupplyInfo.from({ landId: landlId!.value, transferYears: 2, unitPrice }))).getCode()
  const stored = () => offers.where({ landId: landlId!.value }).all
  expect([area, await offer(60), await offer(600)]).toEqual([accountOf('test4').areaCode, '200', '200'])
  // `where` keeps the order of insertion, so index 1 is the offer at 600. Marking it as asked for
  // must block the third offer, which then leaves no row.
  stored()[1]!.landState = '1'
  expect(await offer(700)).toBe('400')
  expect(stored().map(({ unitPrice, landState }) => [unitPrice, landState])).toEqual([[60, '5'], [600, '1']])
})

// One year's rent is 2.1 × 645 = 1354.50. After 400 days the second year has begun, so two years
// count. After 2000 days the sixth would have begun, but the total stops at three years, 4063.50,
// and the current year brings nothing.
it.each([[0, '1354.50', '1354.50'], [400, '2709.00', '1354.50'], [2000, '4063.50', '0.00']])('calculates the rent so far and the rent of the current year, %i days after the start of a three-year lease', async (days, income, yearIncome) => {
  Object.assign(offers.all[0]!, { acreNum: 2.1, unitPrice: 645, transferYears: 3, leasedAt: Date.now() - days * DAY })
  expect((await market('test4').findPersonalIncome(new Empty())).toObject()).toEqual({ income, yearIncome })
})
