/*
 * Stores residents' complaints and shows them to their authors and to the cadres of the village. A
 * record keeps the author's details even when the complaint is anonymous, and shownTo blanks them
 * in the replies that show reports. Rights and filters must therefore work on the stored record,
 * before shownTo removes createUserId.
 */
import type { User } from '../users'
import { resident } from '@codes/zara'
import { YqSuperviseReportDto } from '@proto/plague'
import { plagueService } from '@proto/plague/service'
import { daysAgo } from '../clock'
import { picture } from '../files'
import { done, serve } from '../serve'
import { pageOf, table } from '../table'
import { cadreArea, needResident, readable, refused } from './rules'
import { extras, home, villager } from './seed-people'

type Report = YqSuperviseReportDto.AsObject

const complaints = [
  '村口卡点夜里没有人值守，外来车辆可以直接进村。',
  '小卖部门口每天下午有十几个人聚在一起打牌，都没有戴口罩。',
  '村东有人从外地回来两天了，好像还没有上报。',
  '卫生所门口的消毒液用完了，请及时补充。',
]

/**
 * Index 9 to 11 are the newest and have reportState 0. The last two belong to the villager: index
 * 10 is anonymous, index 11 shows the name.
 */
const supervisionReports = table('supervisionReports', YqSuperviseReportDto, () =>
  [...extras(home, resident.yes).slice(0, 10), villager, villager].map((author, index) => ({
    areaCode: home,
    questionContent: complaints[index % complaints.length],
    isDisplay: index % 2,
    issueName: author.realName,
    issuePhone: author.mobilePhone,
    createUserId: author.userId,
    reportState: index < 9 ? 1 : 0,
    picUrl: index % 4 === 3 ? ['卫生所', '村口'].map(picture).join(',') : '',
    createDate: daysAgo(12.3 - index),
    modifyDate: daysAgo(12.3 - index),
  })))

/** Removes the author's name and phone number from an anonymous report. Only the author sees that it is theirs. */
function shownTo(user: User, report: Report): Report {
  // Copies the report instead of blanking it in place, because the stored one must keep its author
  // for later checks.
  return report.isDisplay
    ? report
    : { ...report, issueName: '', issuePhone: '', createUserId: report.createUserId === user.userId ? user.userId : '' }
}

export function supervisionIn(area: string) {
  // The result still holds the authors' details, so a caller that sends whole reports out must
  // apply shownTo.
  return supervisionReports.find({ areaCode: area }, { areaCode: 'prefix' }, '-createDate')
}

export default serve(plagueService, {
  saveYqSuperviseReport({ questionContent, picUrl, issuePhone, isDisplay }, { user }) {
    needResident(user)
    if (!questionContent.trim())
      return refused('请填写举报内容')
    return done(supervisionReports.add({
      questionContent,
      picUrl,
      issuePhone,
      isDisplay,
      issueName: user.realName,
      areaCode: user.areaCode,
      createUserId: user.userId,
    }))
  },

  findYqSuperviseReportPage(req, { user }) {
    // Without an area, users get their own complaints from all villages; with one, they must be a
    // cadre.
    const reports = req.areaCode
      ? supervisionIn(cadreArea(user, req.areaCode))
      : supervisionIn('').filter(report => report.createUserId === user.userId)
    return pageOf(reports.map(report => shownTo(user, report)), req)
  },

  findYqSuperviseReportById({ logId }, { user }) {
    const report = readable(supervisionReports.get(logId), user)
    // An author who is not a cadre of the village can open the report without changing
    // reportState.
    if (user.looksAfter(report.areaCode))
      report.reportState = 1
    return shownTo(user, report)
  },

  deleteYqSuperviseReport: (id, { user }) =>
    done(supervisionReports.delete(readable(supervisionReports.get(id), user).reportId)),
})
