/*
 * Shows subsidy records to their owners and auditors, who correct, report and decide on them here.
 * Reporting moves a record from collecting to in review. The auditor's decision then moves it on
 * to issued or back to collecting. Handlers that alter a record check the permission first and the
 * state next, and finish with `change`. That works on the shared object in the array of records,
 * so that every list and sum sees the new values at once.
 */
import type { User } from '../users'
import type { Land, SubsidyRecord } from './records'
import {
  changeTypeText,
  decision,
  recordState,
  toDoSubsidyText,
  verifyResultText,
  verifyStatusText,
} from '@codes/nbapp'
import { nbAppService } from '@proto/nbapp/service'
import { dateText } from '../clock'
import { areaName, placeName } from '../county'
import { allowIf, Failure } from '../failure'
import { identities } from '../identities'
import { serve } from '../serve'
import { table } from '../table'
import { auditedArea, audits, owns, seenBy } from './access'
import {
  allRecords,
  calculateSubsidy,
  groupNames,
  isIssued,
  landFields,
  MU,
  muText,
  recordWith,
  yuanText,
} from './records'

const today = () => dateText().slice(0, 10)
/**
 * Compares with undefined because an earlier size of 0 is a real value and must appear as
 * "0.0000", while an uncorrected size gives an empty text.
 */
const earlier = (area?: number) => area === undefined ? '' : muText(area)
/**
 * Gives undefined for a holder whose identity number is not among the identities.
 */
const userIdOf = (record: SubsidyRecord) => identities.all.find(({ idCard }) => idCard === record.idCard)?.userId
/**
 * `saveBonus` adds to `before` and removes nothing from it, so a size corrected from 5 to 6 mu and
 * back to 5 still counts as changed.
 */
const isChanged = (record: SubsidyRecord) => Object.keys(record.before).length > 0

/**
 * Turns the stored whole numbers into texts: a size of 50000 becomes "5.0000" and 33500 fen become
 * "335.00". `before` can hold any of the land sizes, but just these three have a history figure.
 */
function figuresOf({ land, before, subsidyArea, money, appDetail }: SubsidyRecord) {
  return {
    ...Object.fromEntries(landFields.map(name => [name, muText(land[name])])),
    historyGdConfirmArea: earlier(before.gdConfirmArea),
    historyGdChangeIntoArea: earlier(before.gdChangeIntoArea),
    historyGdChangeOutArea: earlier(before.gdChangeOutArea),
    gdSubsidyArea: muText(subsidyArea),
    bonusMoney: yuanText(money),
    appDetail,
  }
}

/**
 * The last two fields follow the spreads so that they win over fields of the same name. For a
 * farm, `realName` is its legal representative, so the account goes by the name of the farm.
 */
function wholeOf(record: SubsidyRecord, user: User) {
  return {
    ...seenBy(user, record),
    ...figuresOf(record),
    area: placeName(record.area),
    bankAccount: record.farm?.farmName ?? record.realName,
  }
}

/**
 * Copies of the changed subsidy records, for tests: `platform.changes()` lists only what is in a `table`, and the
 * subsidy records themselves are in an array.
 */
const written = table<Pick<SubsidyRecord, 'detailId' | 'land' | 'state' | 'verdict'>>('subsidyRecords')

/**
 * The changes are assigned before the calculation, so that the subsidised area and the money fit
 * the new land. The old copy is deleted before the new one is added, which leaves one copy for
 * each record.
 */
function change(record: SubsidyRecord, changes: Partial<SubsidyRecord>) {
  const { detailId, land, state, verdict } = calculateSubsidy(Object.assign(record, changes, { modifyDate: today() }))
  written.delete(detailId)
  written.add({ detailId, land, state, verdict })
}

/**
 * Returns a record, or refuses the call if the user may not correct it. The owner may correct a record until it is
 * submitted for review, an auditor until it is approved.
 */
function correctable(appDetail: string, user: User) {
  const record = recordWith('appDetail', appDetail)
  allowIf(owns(user, record) || audits(user, record))
  // An issued record is closed to auditors too. A rejected one is back in collecting, so its owner
  // can correct it again.
  if (record.state !== recordState.collecting && !(record.state === recordState.inReview && audits(user, record)))
    throw new Failure(9, '该记录已上报，不能修改')
  return record
}

/**
 * Accepts plain decimals up to and including 10,000 mu and refuses "", "-1", "3." and "1e3".
 * "3.25" gives 32500. Decimals beyond the fourth are rounded, so "0.12346" gives 1235, and sizes
 * stay whole numbers.
 */
function areaOf(text: string) {
  if (!/^\d+(?:\.\d+)?$/.test(text) || Number(text) > 10_000)
    throw new Failure(3, '请输入合理信息')
  return Math.round(Number(text) * MU)
}

/** Returns the three codes by which auditors can filter the list of records. */
function verification(record: SubsidyRecord) {
  // The verdict goes first: a rejected record gives "3" although it is collecting again, and an
  // issued one gives "2" only if it has no verdict. States that are not in the map, such as
  // `notIssued`, give "4".
  const status = record.verdict
    ? '3'
    : { [recordState.collecting]: '0', [recordState.inReview]: '1', [recordState.issued]: '2' }[record.state] ?? '4'
  return { verifyStatus: status, verifyResult: isIssued(record) ? '1' : '0', changeType: isChanged(record) ? '1' : '0' }
}

export default serve(nbAppService, {
  getPeopleDetail: ({ detailId }, { user }) => wholeOf(recordWith('detailId', detailId), user),

  // The `detailId` of this request is matched against the `appDetail` of the records.
  updateBonus: ({ detailId }, { user }) => figuresOf(correctable(detailId, user)),

  /**
   * Stores the corrected sizes of the land. The request's other figures are ignored, because the platform keeps the
   * previous values and calculates the money itself.
   */
  saveBonus(req, { user }) {
    const record = correctable(req.appDetail, user)
    // All sizes are parsed before the record is touched, so one bad number leaves it as it was.
    const land = Object.fromEntries(landFields.map(name => [name, areaOf(req[name])])) as Land
    // Must run before `change`, which replaces `land` and with it the old sizes. Sizes that stay
    // the same keep their earlier entry in `before`.
    for (const name of landFields.filter(name => land[name] !== record.land[name]))
      record.before[name] = record.land[name]
    change(record, { land })
    return { ...figuresOf(record), result: true }
  },

  reportBonus({ appDetail }, { user }) {
    const record = recordWith('appDetail', appDetail)
    allowIf(owns(user, record) || audits(user, record))
    if (record.state !== recordState.collecting)
      throw new Failure(9, '该记录已上报')
    // `verdict` is given as undefined because `Object.assign` copies that too. Without it, a
    // rejected record that is reported again would still count as decided.
    change(record, { state: recordState.inReview, verdict: undefined })
    return { result: true }
  },

  scheduleList({ status, bonusName, areaCode }, { user }) {
    const area = auditedArea(user, areaCode)
    const rows = allRecords().filter(record =>
      record.area.startsWith(area) && (!bonusName || record.bonusName === (toDoSubsidyText[bonusName] ?? bonusName)),
    )
    // Open records go by state and done ones by verdict. A rejected record therefore stays in the
    // done list until it is reported again, and a record issued without a verdict is in neither.
    const [open, done] = [
      rows.filter(({ state }) => state === recordState.inReview),
      rows.filter(({ verdict }) => verdict),
    ]
    // Both counts are returned whichever list is requested. The sort works on a filtered copy, so
    // the shared records keep their order, and dates written year first sort correctly as text.
    return {
      dbCount: open.length,
      ybCount: done.length,
      listList: (status === '1' ? done : open).sort((a, b) => b.modifyDate.localeCompare(a.modifyDate)).map(record => ({
        detailId: record.detailId,
        userId: userIdOf(record),
        realName: record.realName,
        bonusName: record.bonusName,
        areaName: areaName(record.area),
        date: record.modifyDate,
        modifyDate: record.modifyDate,
        endDate: `${record.modifyDate.slice(0, 4)}-12-31`,
        updateName: isChanged(record) ? '修改了补贴信息' : '上报了补贴信息',
      })),
    }
  },

  scheduleMessage({ detailId }, { user }) {
    const record = recordWith('detailId', detailId)
    allowIf(audits(user, record))
    return wholeOf(record, user)
  },

  verifyBonus({ detailId, status }, { user }) {
    const record = recordWith('detailId', detailId)
    allowIf(audits(user, record))
    if (status !== decision.pass && status !== decision.reject)
      throw new Failure(3, '请选择通过或驳回')
    // Prevents a second decision on a record that has already been passed or rejected.
    if (record.state !== recordState.inReview)
      throw new Failure(9, '该记录不在待审核状态')
    change(
      record,
      status === decision.pass
        ? { state: recordState.issued, verdict: 'passed', issueDate: today() }
        : { state: recordState.collecting, verdict: 'rejected' },
    )
    return { result: true }
  },

  searchVerify({ areaCode, ...wanted }, { user }) {
    const area = auditedArea(user, areaCode)
    // The codes are added to copies, so they do not end up in the shared records.
    const rows = allRecords()
      .filter(record => !record.farm && record.area.startsWith(area))
      .map(record => ({ ...record, ...verification(record) }))
    // `wanted` holds the remaining fields of the request, which are compared with the fields of
    // the same name in a row. An empty one excludes nothing. Rows are numbered after the filter,
    // so the numbers run from 1 without gaps.
    return {
      listList: rows
        .filter(row =>
          Object.entries(wanted).every(([name, value]) => !value || row[name as keyof typeof wanted] === value),
        )
        .map((row, index) => ({
          number: String(index + 1),
          name: row.realName,
          areaName: areaName(row.area),
          groupName: row.groupName,
          idCard: seenBy(user, row).idCard,
          verifyState: verifyStatusText[row.verifyStatus],
          verifyResult: verifyResultText[row.verifyResult],
          changeName: changeTypeText[row.changeType],
          detailId: row.detailId,
          userId: userIdOf(row),
        })),
    }
  },

  // Every area that has records gets the same fixed groups, and an area without records gets an
  // empty list.
  getGroup: ({ areaCode }) => ({
    resultList: allRecords().some(({ area }) => area.startsWith(areaCode))
      ? groupNames.map(groupName => ({ groupName }))
      : [],
  }),
})
