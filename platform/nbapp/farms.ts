/*
 * Serves the figures on farms: totals for a scope, a comparison of counties, and cards of single
 * farms. The numbers come from the subsidy records that `farmsIn` selects; they are summed as raw
 * numbers and turned into text last, because sorting and adding need the numbers. Only
 * `getOneFarm` adds the legal person's data, after `seenBy` has decided what the caller may see.
 */
import type { Measure, Scope, SubsidyRecord } from './records'
import { nbAppService } from '@proto/nbapp/service'
import { areas, placeName } from '../county'
import { Failure } from '../failure'
import { serve } from '../serve'
import { seenBy } from './access'
import {
  confirmArea,
  DEFAULT_YEAR,
  farmsIn,
  intoArea,
  money,
  MU,
  outArea,
  recordWith,
  subsidyArea,
  sum,
  yuanText,
} from './records'
import { sorted } from './statistics'

/**
 * Needs a record that has a farm; the others would throw here.
 */
const workers: Measure = record => record.farm!.farmWorkPeople
const mu = (area: number) => (area / MU).toFixed(2)
/**
 * An area of 25,000 mu becomes "2.50".
 */
const tenThousandMu = (area: number) => (area / MU / 10_000).toFixed(2)

function totals(scope: Scope) {
  const farms = farmsIn(scope)
  return {
    farmGdSubsidyAreaCount: mu(sum(farms, subsidyArea)),
    farmBonusMoneyCount: yuanText(sum(farms, money)),
    farmCount: farms.length,
    farmWorkPeople: sum(farms, workers),
    farmGdChangeIntoAreaCount: mu(sum(farms, intoArea)),
    farmGdChangeOutAreaCount: mu(sum(farms, outArea)),
  }
}

/**
 * The farm's own fields come first, so that the formatted values below replace any of the same
 * name.
 */
function cardOf(record: SubsidyRecord) {
  return {
    ...record.farm,
    farmId: record.detailId,
    area: placeName(record.area),
    gdConfirmArea: mu(confirmArea(record)),
    gdSubsidyArea: mu(record.subsidyArea),
    moneyCount: yuanText(record.money),
    gdChangeIntoArea: mu(intoArea(record)),
    gdChangeOutArea: mu(outArea(record)),
  }
}

/** The figures by which `getFarmStatic` can sort the counties. The request's `model` is an index into this list. */
const measures: Measure[] = [subsidyArea, money, () => 1, workers]

export default serve(nbAppService, {
  getFarm: totals,
  getIssueCount: totals,

  getFarmStatic({ model, sort }) {
    const counties = areas
      .filter(({ code }) => code.length === 6)
      .map(({ code, name }) => ({ name, farms: farmsIn({ year: DEFAULT_YEAR, area: code }) }))
      .filter(({ farms }) => farms.length)
    // `model` '1' picks the money, and '2' counts each farm as 1, which sorts by the number of
    // farms. An empty text becomes 0, and a text that is no number or is out of range finds
    // nothing, so both end at the subsidy area.
    const measure = measures[Number(model)] ?? subsidyArea
    return {
      farmStaticResList: sorted(counties, sort, ({ farms }) => sum(farms, measure)).map(({ name, farms }) => ({
        areaName: name,
        gdConfirmArea: tenThousandMu(sum(farms, confirmArea)),
        gdSubsidyArea: tenThousandMu(sum(farms, subsidyArea)),
        moneyCount: yuanText(sum(farms, money)),
        farmWorkPeople: sum(farms, workers),
        farmCount: farms.length,
      })),
    }
  },

  getFarmMessage: () => ({ farmMessageResList: farmsIn({ year: DEFAULT_YEAR, area: '' }).map(cardOf) }),

  getOneFarm({ farmId }, { user }) {
    // `seenBy` has to run before the fields are read: the identity number below is taken from its
    // result, not from the stored record.
    const record = seenBy(user, recordWith('detailId', farmId))
    if (!record.farm)
      throw new Failure(5, '记录不存在或已删除')
    const card = cardOf(record)
    return {
      ...card,
      gdChangOutArea: card.gdChangeOutArea,
      legalName: record.realName,
      legalGender: record.gender,
      legalIdcard: record.idCard,
      legalMobile: record.mobilePhone,
    }
  },
})
