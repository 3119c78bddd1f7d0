/**
 * Codes of the farm subsidies, and the texts that the app shows for them. Each comment names the field that
 * contains the codes.
 */
type Texts = Record<string, string>

/** UserRolesRes.roleName. Empty for users who have no role in the subsidy service. */
export const subsidyRole = { leader: 'header', farmer: 'publicd', auditor: 'checker' } as const

/**
 * The names of the subsidies. The fields `bonusName` and `bonusType` contain these names, not codes. The only exception
 * is ScheduleListReq: see toDoSubsidyText.
 */
export const subsidy = { farmland: '耕地地力补贴', machinery: '农机购置补贴' } as const

/** SiteArticlePageReq.categoryId. `cardNotices`: notices about one-card payments (一卡通). */
export const articleCategory = { cardNotices: '4', news: '5', policies: '6', notices: '8' } as const
export const articleCategoryText: Texts = { 4: '通知公告', 5: '工作动态', 6: '政策法规', 8: '通知公告' }

/** The state of a farmer's subsidy record: `state` of MyBonusDetailRes and PeopleDetailReq. */
export const recordState = { collecting: '0', inReview: '1', issued: '2', notIssued: '3' } as const
export const recordStateText: Texts = { 0: '信息收集中', 1: '审核中', 2: '已发放', 3: '未发放' }

/**
 * The filter by state in a query: `state` of MyBonusDetailReq, `issState` of BonusDetailReq. These codes differ from
 * those in `recordState`.
 */
export const issueFilterText: Texts = { 0: '全部', 1: '已发放', 2: '未发放' }

/** `isCity`: whether statistics are grouped by county or by city */
export const grouping = { counties: '0', cities: '1' } as const

/** The state of public notices of who gets a subsidy (公示): `state` of BonusPublicReq, `stateCode` of BonusPublicRes. */
export const publicityState = { running: '0', ended: '1', complained: '2' } as const
export const publicityStateText: Texts = { 0: '公示中', 1: '已结束', 2: '已投诉' }

/** VerifyBonusReq.status */
export const decision = { pass: '0', reject: '1' } as const

/** Codes of the filters in SearchVerifyReq. The rows of the reply contain the texts. */
export const verifyStatusText: Texts = { 0: '未校验', 1: '校验中', 2: '自动校验', 3: '人工校验', 4: '校验失败' }
export const verifyResultText: Texts = { 0: '未通过', 1: '已通过' }
export const changeTypeText: Texts = { 0: '未变更', 1: '已变更' }

/** AddArticleReq.type */
export const questionKind = { feedback: '1', consultation: '2' } as const

/** ScheduleListReq.bonusName: contains a code, while all other fields for a subsidy contain the subsidy's name. */
export const toDoSubsidyText: Texts = { 0: subsidy.machinery, 1: subsidy.farmland }

/** `sort` of CodeStatisticsReq and FarmStaticReq */
export const sorting = { none: '0', ascending: '1', descending: '2' } as const

/** ReportConditionReq.ranking */
export const rankingBandText: Texts = { 0: '全部', 1: '1-40名', 2: '41-80名', 3: '80名以后' }

/** The options of the filters in NbSeniorSearchReq. The request contains the selected texts, joined by ",". */
export const searchTicks = {
  object: ['农户', '农场'],
  bonusMoney: ['0', '300元以下', '300-600元', '600-1000元', '1000-5000元', '5000元以上'],
  bonusArea: ['2亩以下', '2-5亩', '5-10亩', '10-20亩', '20-100亩', '100亩以上'],
}

/** Fields with the size of a farmer's land for which no subsidy is paid, such as land for keeping livestock. */
export const unsubsidisedLand = [
  'gdNoLivestockArea',
  'gdNoForestOwnerArea',
  'gdNoFacilitiesArea',
  'gdNoCultivationArea',
  'gdNoAbandonArea',
  'gdNoOther',
] as const
