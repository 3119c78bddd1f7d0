/*
 * Defines the stages of a year's grant and the steps in each, in display order, and gives most
 * steps a function that loads their progress. Building `stages` sends nothing: a request goes out
 * only when a step's `ask` is called. `plain` creates `ask` for replies that hold just a date and
 * a completion list, while the functions with their own names also turn rows per area into table
 * rows. Whatever the reply looks like, the result is a `Progress`, and a failed request rejects
 * the promise of `ask`.
 */
import type { finishList, xdDto } from '@proto/nbapp'
import { gzjdReq } from '@proto/nbapp'
import { DEFAULT_YEAR } from '../../../choices'
import { appPromiseClient } from '../../../clients'
import { columnsIn, percent } from '../../../format'

/** The progress of a step. The service's methods return it in different structures, all converted to this one. */
export interface Progress {
  date: string
  completion: finishList.AsObject[]
  /** One row for each area, with the column headings as keys. */
  areas: Record<string, string | number>[]
}

/**
 * `route` and `ask` are independent, so check each before use: 创建补贴 has only `ask`, 生成发放清单 has
 * only `route`.
 */
export interface Step {
  name: string
  /** The route of the step's page, if it has one. */
  route?: string
  /** Loads the progress. Missing if the service has no method for the step. */
  ask?: () => Promise<Progress>
}

/**
 * `stages` calls `plain` while the module loads, and `plain` then reads this constant as its
 * default, so it must stay above `stages`.
 */
const ofYear = () => gzjdReq.from({ year: DEFAULT_YEAR })

/**
 * Creates the function `ask` of a step whose method returns only a date and a completion list. Some servers return a
 * text in `date` that is not a date: the date then stays empty.
 */
function plain(
  method: 'createBonus' | 'createNotice' | 'searchFile' | 'qcTable' | 'publicTable' | 'townReport' | 'countyReview'
    | 'countyReport' | 'cityReview' | 'cityReport' | 'provinceReview' | 'fundPlan' | 'fundDownload' | 'countyRelease',
  request = ofYear,
) {
  // `request` is called here and not in `plain`, so each load sends a newly built request.
  return async (): Promise<Progress> => {
    const { date, listList } = (await appPromiseClient[method](request())).toObject()
    // Only the start is tested: four digits and a separator. "2024-05-01" and "2024年5月" are kept,
    // while "20240501" and "24-05-01" become "".
    return { date: /^\d{4}[-/.年]/.test(date) ? date : '', completion: listList, areas: [] }
  }
}

/**
 * Leaves the year unset; the three steps of 启动发放 use it.
 */
const ofAnyYear = () => gzjdReq.from({})

/**
 * Calls every column's function on each row. The keys follow the order of `columns`, and no rows
 * give an empty table. For example, `{ 区划: row => row.areaName }` turns a row with the area name
 * "A" into `{ 区划: 'A' }`.
 */
function tableOf<Row>(rows: Row[], columns: Record<string, (row: Row) => string | number>) {
  return rows.map(row => Object.fromEntries(Object.entries(columns).map(([heading, cell]) => [heading, cell(row)])))
}

/**
 * Shared by the provincial, municipal and bank steps, whose area rows have the same type.
 */
function release(date: string, completion: finishList.AsObject[], rows: xdDto.AsObject[]): Progress {
  // `columnsIn` gets all rows at once and returns column functions, which are spread below between
  // the area and the ratio to fix their place in the table.
  const money = columnsIn('元', rows, { 应发资金: row => row.xdYffamt, 下达资金: row => row.xdAmt })
  return {
    date,
    completion,
    areas: tableOf(rows, { 区划: row => row.areaName, ...money, 比例: row => percent(row.xdRatio) }),
  }
}

/**
 * Besides the completion list, this reply has rows per area with the households that applied and
 * those completed. The date is passed on as received.
 */
async function recordSheet(): Promise<Progress> {
  const { date, listList, xzsblistList } = (await appPromiseClient.djTable(ofYear())).toObject()
  const money = columnsIn('元', xzsblistList, { 补贴金额: row => row.bonusMoney })
  return {
    date,
    completion: listList,
    areas: tableOf(xzsblistList, {
      区划: row => row.areaName,
      应报户数: row => row.ybhs,
      完成户数: row => row.wchs,
      ...money,
    }),
  }
}

async function provinceRelease() {
  const { date, listList, xdlistList } = (await appPromiseClient.provinceRelease(ofYear())).toObject()
  return release(date, listList, xdlistList)
}

/**
 * Differs from `provinceRelease` in the reply's field for the completion list: `finishlistList`
 * here, `finlistList` in `pushBank`. That is why each method unpacks its own reply before
 * `release`.
 */
async function cityRelease() {
  const { date, finishlistList, xdlistList } = (await appPromiseClient.cityRelease(ofYear())).toObject()
  return release(date, finishlistList, xdlistList)
}

async function pushBank() {
  const { date, finlistList, xdlistList } = (await appPromiseClient.pushBank(ofYear())).toObject()
  return release(date, finlistList, xdlistList)
}

/**
 * Takes no completion list from the reply, so `completion` is always empty and the progress shows
 * only in the date and the area rows.
 */
async function feedBack(): Promise<Progress> {
  const { date, fklistList } = (await appPromiseClient.feedBack(ofYear())).toObject()
  const money = columnsIn('元', fklistList, { 已发资金: row => row.finishMoney })
  return {
    date,
    completion: [],
    areas: tableOf(fklistList, {
      区划: row => row.areaName,
      ...money,
      已发户数: row => row.finishHs,
      发放率: row => percent(row.moneyRatio),
    }),
  }
}

const folder = '/packages/tavlo-nb-app/pages/cockpit/grantSchedule/ProgressTracking'

/** All steps of a year's grant, by stage. */
export const stages: Record<string, Step[]> = {
  启动发放: [
    { name: '创建补贴', ask: plain('createBonus', ofAnyYear) },
    { name: '查阅文件', route: `${folder}/LaunchRelease/AccessDocuments`, ask: plain('searchFile', ofAnyYear) },
    { name: '下发通知', route: `${folder}/LaunchRelease/Notification`, ask: plain('createNotice', ofAnyYear) },
  ],
  乡镇核查: [
    { name: '登记表打印', route: `${folder}/TownshipCheck/RecordSheet`, ask: recordSheet },
    { name: '清册打印', route: `${folder}/TownshipCheck/inventory`, ask: plain('qcTable') },
    { name: '张榜公示', route: `${folder}/TownshipCheck/Publicity`, ask: plain('publicTable') },
  ],
  数据上报: [
    { name: '乡镇上报', route: `${folder}/DataReport/TownshipReport`, ask: plain('townReport') },
    { name: '县级审核', route: `${folder}/DataReport/CountyAudit`, ask: plain('countyReview') },
    { name: '县级上报', route: `${folder}/DataReport/CountyReport`, ask: plain('countyReport') },
    { name: '市级审核', route: `${folder}/DataReport/MunicipalAudit`, ask: plain('cityReview') },
    { name: '市级上报', route: `${folder}/DataReport/MunicipalReport`, ask: plain('cityReport') },
    { name: '省级审核', route: `${folder}/DataReport/ProvincialAudit`, ask: plain('provinceReview') },
    { name: '生成资金计划', route: `${folder}/DataReport/GenerateFunds`, ask: plain('fundPlan') },
    { name: '生成发放清单', route: `${folder}/DataReport/GeneratePayment` },
  ],
  资金下达: [
    { name: '下达总体情况', ask: plain('fundDownload') },
    { name: '省级下达', route: `${folder}/capital/IssuedProvincial`, ask: provinceRelease },
    { name: '市级下达', route: `${folder}/capital/IssuedMunicipal`, ask: cityRelease },
    { name: '县级下达', route: `${folder}/capital/IssuedCounty`, ask: plain('countyRelease') },
  ],
  资金发放: [
    { name: '推送银行', route: `${folder}/FundRelease/PushBank`, ask: pushBank },
    { name: '反馈报告', route: `${folder}/FundRelease/FeedbackReport`, ask: feedBack },
    { name: '资金清算', route: `${folder}/FundRelease/Fundliquidation` },
  ],
}
