import type { WorkMsgNoticeDto } from '@proto/message/notice'
import type { Area } from '../county'
import type { Account } from '../users'
import { at, dateText, DAY, now } from '../clock'
import { pilotVillages, villages } from '../county'
import { stableId } from '../ids'
import { people } from '../people'
import { accounts } from '../users'
import { nameIn } from '../zara/dictionary'

interface Kind {
  /** A code of the dictionary "meet_type" or "active_type". */
  code: string
  name: string
  messageType: string
  /** The number of days from one meeting or activity of this kind to the next. */
  interval: number
  isForParty: boolean
  text: string
}

function meeting(code: string, interval: number, text: string, isForParty = true): Kind {
  return { code, name: nameIn('meet_type', code), messageType: 'meet_type', interval, isForParty, text }
}
function activity(code: string, interval: number, text: string, isForParty = false): Kind {
  return { code, name: nameIn('active_type', code), messageType: 'active_type', interval, isForParty, text }
}

/**
 * The regular meetings and activities of a village, in the order in which the app lists them. It shows the first four
 * under "三会一课", the meetings of the party branch.
 */
export const kinds = [
  meeting('101', 91, '听取支部工作报告，讨论发展党员事项，请全体党员按时参加。'),
  meeting('102', 30, '研究本月村内重点工作和党员教育安排。'),
  meeting('103', 30, '学习上级文件，交流思想，开展批评和自我批评。'),
  meeting('104', 91, '由支部书记讲授专题党课，请自带笔记本。'),
  meeting('105', 182, '审议村级财务收支和公益事业项目，请各户代表参加。', false),
  activity('201', 30, '重温入党誓词，集中交纳党费，打扫文化广场。', true),
  activity('202', 60, '清理村道两侧杂草和垃圾，请自带工具。'),
  activity('203', 121, '走访慰问高龄老人和困难家庭。'),
  activity('204', 182, '村民篮球赛和广场舞比赛，欢迎踊跃报名。'),
]

const villageNews = [
  ['城乡居民医保缴费提醒', '请未缴费的家庭于月底前到村便民服务中心办理。'],
  ['护林防火值班安排', '近期风大物燥，严禁野外用火，请按值班表到岗。'],
  ['停水检修通知', '供水管道检修，当日停水一天，请提前储水。'],
]
const townNews = [
  ['秋粮收购工作安排', '收购点设在镇粮站，请各户晾晒达标后按村分批交售。'],
  ['镇干部下村走访通知', '本周镇干部入户了解生产生活情况，请家中留人。'],
]

type Notice = Partial<WorkMsgNoticeDto.AsObject> & { area: string }

function wanted(person: typeof people[number], isForParty: boolean) {
  return isForParty ? person.politicStatus === '01' : person.relationShip === '01'
}

/**
 * The people who received a seed notice: the party members in its area if it is for the party, otherwise the heads of
 * the households there.
 */
export function audienceOf({ area, activeType, createUserId }: Notice) {
  const isForParty = kinds.some(({ code, isForParty }) => code === activeType && isForParty)
  return people.filter(person =>
    person.area.startsWith(area)
    && person.userId
    && person.userId !== createUserId!.value
    && wanted(person, isForParty),
  )
}

/**
 * Creates the notices of the past year for each pilot village (of two years for the first one), and a few from a town.
 * Some are for future meetings.
 */
export function pastNotices(): Notice[] {
  const townHead = accounts.all.find(account => account.roles[0] === 'towns')!
  return [
    ...pilotVillages.flatMap(villageNotices),
    ...announcements(townHead, townNews, 9),
    oldNotice(),
    noticeToDissolvedGroup(),
  ]
}

const villageHead = () => accounts.all.find(account => account.roles[0] === 'villagehead')!

function noticeToDissolvedGroup() {
  return notice(villageHead(), 140, {
    messageType: 'notice_type',
    messageTo: '抗旱突击队',
    messageTitle: '抗旱突击队集合',
    messageComment: '请队员带好水泵和水管。',
    confirmType: '2',
  })
}

/** A notice from the time when notices had neither a type nor a place, and the sender's name was not stored. */
function oldNotice(): Notice {
  const messageTitle = '春灌用水安排'
  const { messageId, area, activeDate, createUserId, createDate } = notice(villageHead(), 800, { messageTitle })
  return { messageId, area, activeDate, createUserId, createDate, messageTitle, messageComment: '各组按顺序放水。' }
}

function villageNotices({ code: area, name }: Area) {
  const sender = accounts.all.find(account => account.areaCode === area && account.roles.includes('villagehead'))
    ?? accounts.all.find(account => account.areaCode === area)!
  const days = area === villages[0]!.code ? 730 : 365
  const held = kinds.flatMap(({ code, name: kind, messageType, interval, text }, order) =>
    Array.from({ length: Math.ceil(days / interval) }, (_, index) => notice(sender, index * interval + order * 3 - 5, {
      messageType,
      activeType: code,
      activeName: kind,
      messageTitle: `${name}${kind}`,
      messageComment: text,
      confirmType: code === '101' || code === '105' ? '2' : '1',
    })))
  return [...held, ...announcements(sender, villageNews)]
}

/** Creates notices that only inform, without a meeting or activity. */
function announcements(sender: Account, news: string[][], level = 12) {
  return news.map(([messageTitle, messageComment], index) => ({
    ...notice(sender, index * 11, { messageType: 'notice_type', messageTitle, messageComment, confirmType: '1' }),
    area: sender.areaCode.slice(0, level),
  }))
}

function notice(sender: Account, daysAgo: number, content: Partial<WorkMsgNoticeDto.AsObject>): Notice {
  const day = dateText(now() - daysAgo * DAY).slice(0, 10)
  const activeDate = at(`${day} 09:00`)
  const sent = at(Math.min(activeDate.seconds - 3 * DAY, now() - DAY / 4))
  return {
    messageId: { value: stableId('notice', sender.areaCode, content.messageTitle!, daysAgo) },
    area: sender.areaCode,
    messageArea: '村委会会议室',
    acticeAddress: '村委会会议室',
    activeDate,
    createUserId: { value: sender.userId },
    createRealName: sender.realName,
    createDate: sent,
    modifyDate: sent,
    ...content,
  }
}
