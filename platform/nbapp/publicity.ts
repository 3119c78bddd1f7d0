/*
 * Serves the public notices and the list of people under each notice. Notices are seeded per year,
 * subsidy and area, and a table filters and pages them. The people are not stored with a notice:
 * `findPersonPublic` looks up the notice by its id, then selects the shared subsidy records with
 * its year, subsidy and area. State farms are left out, and the people on the requested page go
 * through `concealed` before they are returned.
 */
import { publicityState, publicityStateText, recordStateText, subsidy } from '@codes/nbapp'
import { BonusPublicRes } from '@proto/nbapp'
import { nbAppService } from '@proto/nbapp/service'
import { areaName, areas, placeName } from '../county'
import { concealed } from '../privacy'
import { serve } from '../serve'
import { pageOf, table } from '../table'
import { allRecords, muText, yuanText } from './records'

/**
 * The seed below steps through this list in turn, so an entry that stands here three times is
 * given to about three notices in five.
 */
const states = [
  publicityState.running,
  publicityState.running,
  publicityState.ended,
  publicityState.running,
  publicityState.complained,
]

/** The public notices (公示) of who gets a subsidy. Each town and each village has one for each year and subsidy. */
export const publicities = table('publicities', BonusPublicRes, () =>
  ['2020', '2021'].flatMap((bonusYear, year) =>
    Object.values(subsidy).flatMap((bonusName, kind) =>
      areas.filter(({ code }) => code.length >= 9).map(({ code }, index) => {
        // Adding the three indexes moves an area one entry on for the next year or subsidy. Index
        // 3 in the second year with the first subsidy gives 4 % 5 = 4, which is `complained`.
        const stateCode = states[(index + year + kind) % states.length]!
        // The day runs from 10 to 10 + 11 + 8 = 29, so it needs no padding and stays within May.
        const day = (later: number) => `${bonusYear}-05-${10 + index % 12 + later}`
        return {
          bonusYear,
          bonusId: `P${bonusYear}${kind}${code}`,
          bonusName,
          area: code,
          areaName: placeName(code).replace(/^.*?县/, ''),
          createDate: day(0),
          beginDate: day(1),
          endDate: day(8),
          stateCode,
          state: publicityStateText[stateCode],
        }
      }))))

export default serve(nbAppService, {
  getBonusType: () => ({ listList: Object.values(subsidy).map(bonusName => ({ bonusName })) }),

  /** Returns the notices of the requested area and of the areas below it. For a village, also those of its town. */
  findBonusPublic(req) {
    const page = publicities.page(req, {
      year: ['equal', 'bonusYear'],
      bonusType: ['equal', 'bonusName'],
      state: ['equal', 'stateCode'],
      // The code of an area begins with the code of the area above it. The first test finds
      // notices at or below the requested area, the second those above it.
      area: (publicity, area) => publicity.area.startsWith(area) || area.startsWith(publicity.area),
    })
    return { ...page, pageCount: Math.ceil(page.recordCount / page.pageSize) }
  },

  // An unknown `bonusId` leaves `publicity` undefined. No record has an undefined year, so the
  // list is then empty, and the tests after it are not reached. An empty requested area or name
  // excludes nobody.
  findPersonPublic(req) {
    const publicity = publicities.all.find(({ bonusId }) => bonusId === req.bonusId)
    const found = allRecords().filter(({ year, bonusName, area, realName, farm }) =>
      !farm
      && year === publicity?.bonusYear
      && bonusName === publicity.bonusName
      && area.startsWith(publicity.area)
      && area.startsWith(req.area)
      && realName.includes(req.realName.trim()),
    )
    const page = pageOf(found, req)
    // `resultsList` must come after the spread of `page`, because it replaces the raw records with
    // their concealed form.
    return {
      ...publicity,
      ...page,
      total: found.length,
      resultsList: page.resultsList.map(record => ({
        ...concealed(record),
        areaName: areaName(record.area),
        bonusMoney: yuanText(record.money),
        gdSubsidyArea: muText(record.subsidyArea),
        state: recordStateText[record.state],
      })),
    }
  },
})
