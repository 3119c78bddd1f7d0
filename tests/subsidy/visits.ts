/*
 * Maps routes of the subsidy pages to what a visit needs: the account in `as`, the parameters in
 * `query`, or both. The queries are functions, so the platform's records are looked up when a
 * query is called and not when this module loads. The area codes must fit the platform's data: 99
 * is the province, 990121 the county Wenlo县 and 990121100201 the village 柳湾村.
 */
import type { Visits } from '../visits'
import { subsidyArticles } from '@platform/nbapp/articles'
import { messages } from '@platform/nbapp/messages'
import { publicities } from '@platform/nbapp/publicity'
import { commonQuestions } from '@platform/nbapp/questions'
import { allRecords, farmsIn } from '@platform/nbapp/records'
import { auditor, farmer, nb, ownRecord, unverified } from './parts'

/**
 * Returns a new object at each call, so no visit can change the query of another. One route
 * spreads it and adds `year` beside `yeardate`.
 */
const province = () => ({ areaCode: '99', areaName: 'Harlu省', yeardate: '2020' })
/**
 * Takes the first record in state 1. The `!` checks nothing at run time: without such a record,
 * reading `detailId` would throw.
 */
const waiting = () => allRecords().find(({ state }) => state === '1')!
const asAuditor = { as: auditor }

/**
 * `satisfies` checks the entries against `Visits` but keeps their exact types. Fixed positions
 * such as `all[5]` need lists that are long enough: with only five articles, index 5 is undefined
 * and reading `articleId` throws. An entry without `as` names no account, and `mayFailSilently`
 * lists methods by name, so it must follow a renamed method.
 */
export default {
  [`${nb}/views/index`]: asAuditor,
  [`${nb}/views/user`]: { as: farmer },
  [`${nb}/views/workNews/detailsWork`]: { query: () => ({ articleid: subsidyArticles.all[5]!.articleId, current: '0' }) },
  [`${nb}/pages/cockpit/cockpit`]: { query: () => ({ areaCode: '990121', tabBar: 'false' }) },
  [`${nb}/pages/cockpit/overView/overView`]: { query: province },
  [`${nb}/pages/cockpit/distribution/distribution`]: { query: province },
  [`${nb}/pages/cockpit/farmersSubsidies/farmersSubsidies`]: { query: () => ({ areaCode: '990121100201', areaName: '柳湾村', yeardate: '2020' }) },
  [`${nb}/pages/cockpit/farmSubsidies/farmSubsidies`]: { query: province },
  [`${nb}/pages/cockpit/farmSubsidies/farmDetails`]: { query: () => ({ id: farmsIn({ year: '2020', area: '' })[0]!.detailId }) },
  [`${nb}/pages/cockpit/RewardSupple`]: { query: () => ({ ...province(), year: '2020' }) },
  [`${nb}/pages/cockpit/farmerDetails`]: { query: () => ({ farmerid: waiting().detailId, state: '1' }) },
  [`${nb}/pages/cockpit/subsidtEdit/subsidtEdit`]: { as: farmer, query: () => ({ detail: ownRecord(farmer).appDetail }) },
  [`${nb}/pages/cockpit/cocksearch`]: { as: auditor },
  [`${nb}/pages/cockpit/grantSchedule/grantSchedule`]: { query: () => ({ md: 'd', gzjdName: '登记表打印', Company: '乡镇农业推广站' }) },
  [`${nb}/pages/cockpit/grantSchedule/informationDetail`]: { query: () => ({ areaCode: '990121', year: '2020', bonusId: '1' }) },
  [`${nb}/pages/index/publicity/publicityDetails`]: { query: () => ({ area: '990121100', statecode: '0', bonusid: publicities.all[0]!.bonusId }) },
  [`${nb}/pages/SubsidyInquiry/subsidy`]: { mayFailSilently: ['getUserRoles'] },
  [`${nb}/pages/index/allowance/allowance`]: { as: farmer },
  [`${nb}/pages/mySubsidy/mySubsidy`]: { as: farmer },
  [`${nb}/pages/user/Personalfiles`]: { as: farmer },
  [`${nb}/pages/user/Authentication`]: { as: unverified },
  [`${nb}/pages/user/cartoonBinding`]: { as: farmer },
  [`${nb}/pages/index/toDolist/toDolist`]: asAuditor,
  [`${nb}/pages/index/toDolist/module/subsidyDetail`]: { as: auditor, query: () => ({ detailId: waiting().detailId, current: '0', titleName: '待办事项' }) },
  [`${nb}/pages/index/auditSubsidy/subsidyDetail`]: asAuditor,
  [`${nb}/pages/index/auditSubsidy/subsidyList`]: { as: auditor, query: () => ({ areaCode: '990121', yeardate: '2020', verifyCode: '1' }) },
  [`${nb}/pages/index/auditManagement/auditManagement`]: asAuditor,
  [`${nb}/pages/index/auditManagement/addAuditor`]: asAuditor,
  [`${nb}/pages/index/sendMessage/sendMessage`]: asAuditor,
  [`${nb}/pages/Information/Information`]: asAuditor,
  [`${nb}/pages/Information/newsDetails`]: { query: () => ({ current: '0', messageId: messages.all[0]!.messageId }) },
  [`${nb}/pages/index/problems/comProblemDetail`]: { query: () => ({ requestId: commonQuestions[0]!.requestId }) },
  [`${nb}/pages/index/problems/consulting`]: { as: farmer },
  [`${nb}/pages/index/problems/histInquiry`]: { as: farmer },
} satisfies Visits
