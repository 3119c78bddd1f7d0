/*
 * Tells the page tests which query, and where needed which account, opens each page under two
 * route prefixes. `visitsOf` looks up the entries by route, and `openPage` calls `query` just
 * before it builds the URL. The helpers therefore return functions: the records they search for
 * exist only once the platform has started.
 */
import type { Visits } from '../visits'
import { articles } from '@platform/articles'
import { notices, receipts } from '@platform/message/notices'
import { accountOf } from '@platform/users'
import { committeeMembers } from '@platform/zara/party'
import { groups } from '@platform/zara/person-groups'
import { villagers } from '@platform/zara/villagers'

/**
 * The keys become the names of URL parameters unchanged: `inVillage` gives
 * `?areaid=990121100201&name=…`, while `byId` sends the same number as `id`.
 */
const village = { areaid: '990121100201', name: '柳湾村' }

/**
 * The outer call only fixes the category, and the inner one does the lookup. An entry that adds
 * parameters must call both, as in `article('1')()`. Without an article in the category, it throws
 * when the page is opened.
 */
const article = (categoryId: string) => () => ({ id: articles.where({ categoryId }).all[0]!.articleId })
const sent = () => ({ id: notices.all.find(notice => notice.createUserId?.value === accountOf('test3').userId)!.messageId!.value })
/**
 * Entries with this query also set `as: 'test4'`, so that the receipt belongs to the account that
 * opens the page. Change both together.
 */
const received = () => ({ id: receipts.all.find(receipt => receipt.userId === accountOf('test4').userId)!.messageId!.value })
const person = () => ({ id: villagers.all.find(({ area }) => area === village.areaid)!.farmerId!.value })
const inVillage = () => village
const byId = () => ({ id: village.areaid, name: village.name })

/**
 * Routes are matched as exact strings, so keep the spelling of both prefixes.
 */
const manage = '/pages/government/villageManage'
const party = '/pages/government/partryManage'

export default {
  [`${manage}/notice/detail`]: { query: article('3') },
  [`${manage}/newDetail`]: { query: () => ({ ...article('1')(), current: '0' }) },
  [`${manage}/villageNews/villageDetail`]: { query: article('4') },
  [`${manage}/taskManage/taskLog/taskLog`]: { query: () => ({ state: '1', id: '1' }) },
  [`${manage}/noticeGid/sendNoticedetail/sendNoticedetail`]: { query: sent },
  [`${manage}/noticeGid/leave/approval`]: { query: sent },
  [`${manage}/noticeGid/leave/history-approval`]: { query: sent },
  [`${manage}/noticeGid/collectNoticedetail/collectNoticedetail`]: { as: 'test4', query: received },
  [`${manage}/noticeGid/leave/leave`]: { as: 'test4', query: received },
  [`${manage}/noticeGid/leave/history`]: { as: 'test4' },
  [`${manage}/personManage/personManage`]: { query: inVillage },
  [`${manage}/personManage/personQuery/personQuery`]: { query: inVillage },
  [`${manage}/personManage/personDetail/personDetail`]: { query: person },
  [`${manage}/personManage/personDetail/personEdit`]: { query: person },
  [`${manage}/personManage/groupMange/editGroup`]: { query: () => ({ id: groups.all[0]!.groupId!.value, title: groups.all[0]!.groupName }) },
  [`${manage}/profile/profile`]: { query: inVillage },
  [`${manage}/profile/edit`]: { query: inVillage },
  [`${manage}/profile/deviceEdit`]: { query: inVillage },
  [`${manage}/profile/deviceMap`]: { query: byId },
  [`${manage}/partyMember/partyDetail`]: { query: () => ({ committeeId: committeeMembers.all[0]!.committeeId!.value, areaId: village.areaid }) },
  [`${party}/profile/profile`]: { query: inVillage },
  [`${party}/profile/partyMumbers/partyMumbers`]: { query: inVillage },
  [`${party}/profile/allpartyMeeting/allpartyMeeting`]: { query: () => ({ type: '101', name: '支部党员大会' }) },
  [`${party}/member/member`]: { query: inVillage },
  [`${party}/activity/activity`]: { query: inVillage },
} satisfies Visits
