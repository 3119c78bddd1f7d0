/*
 * Describes how to reach epidemic pages that need more than their bare address: which account to
 * sign in with, which parameters to pass, and for some which page to come from or what to tap
 * there. Ids are not written down but looked up in the seeded records through `query` functions,
 * so they are read when a page is visited and not when the module loads.
 */
import type { Visits } from '../visits'
import { personKind } from '@codes/plague'
import { abnormalIn, clocks } from '@platform/plague/clock-ins'
import { watchedIn } from '@platform/plague/persons'
import { openLogs } from '@platform/plague/report-log'
import { home, villager } from '@platform/plague/seed-people'
import { supervisionIn } from '@platform/plague/supervision'

const area = '/pages/epidemic'
const reported = `${area}/epidemicReported`
const centre = `${area}/organCenter`

const asVillager = { as: 'test4' }
/**
 * Takes the first watched person of this kind, so the seed data must hold at least one for each
 * kind used below. With an empty list, `query` would throw.
 */
const watched = (kind: number) => ({ query: () => ({ id: watchedIn(home, kind)[0]!.personId }) })
/**
 * Builds the visit for a report that is still open, starting from the menu of notices. The id
 * belongs to the first open log of this kind, so a report that was handled earlier would not be
 * found here.
 */
function incoming(kind: 'back' | 'leave' | 'visit') {
  return {
    from: `${centre}/noticeMenu`,
    query: () => ({ id: openLogs(home, kind)[0]!.logId, type: '1', reportState: '0' }),
  }
}

/**
 * `satisfies` checks the entries against `Visits` but keeps their exact keys in the exported type.
 */
export default {
  [`${area}/newsList/newsDetail`]: { from: `${area}/newsList/newsList`, tap: page => page.locator('.list-row').first().click() },
  [`${area}/healthPunch/punchPerson`]: asVillager,
  [`${area}/healthPunch/punchRecord`]: asVillager,
  [`${area}/healthPunch/punchReport`]: { ...asVillager, query: () => ({ id: villager.farmerId!.value }) },
  [`${area}/healthPunch/punchDetail`]: { ...asVillager, query: () => ({ id: clocks.where({ createUserId: villager.userId }).all[0]!.clockId }) },
  // If the real-name record fails to load, the page does not say so: the record only prefills the form.
  [`${area}/vaccination/vaccinationReport`]: { ...asVillager, mayFailSilently: ['userInfo', 'isPersonMessage', 'findCountryFarmerList'] },
  [`${area}/vaccination/vaccinationList`]: { query: () => ({ personType: '1', type: '2' }) },
  [`${reported}/returnReport`]: asVillager,
  [`${reported}/awayReport`]: asVillager,
  [`${reported}/returnRecord`]: asVillager,
  [`${reported}/awayRecord`]: asVillager,
  [`${reported}/supervisionRecord`]: asVillager,
  [`${reported}/reportPersonList`]: { ...asVillager, query: () => ({ type: 'away' }) },
  [`${reported}/addReturnPerson`]: { ...asVillager, query: () => ({ type: 'return', id: '' }) },
  [`${reported}/returnDetail`]: incoming('back'),
  [`${reported}/awayDetail`]: incoming('leave'),
  [`${reported}/supervisionDetail`]: { query: () => ({ id: supervisionIn(home)[0]!.reportId }) },
  [`${centre}/visitDetail`]: incoming('visit'),
  [`${centre}/returnList`]: { query: () => ({ type: '1' }) },
  [`${centre}/townCenter`]: { as: 'test2' },
  [`${centre}/countyCenter`]: { as: 'test1' },
  [`${centre}/keyPeople/peopleDetail`]: watched(personKind.monitored),
  [`${centre}/specialMenu/specialDetail`]: watched(personKind.special),
  [`${centre}/specialMenu/addPerson`]: watched(personKind.special),
  [`${centre}/specialMenu/punchDetail`]: { query: () => ({ id: abnormalIn(home)[0]!.clockId }) },
} satisfies Visits
