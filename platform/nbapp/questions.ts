/*
 * Serves a fixed list of common questions, and the feedback and questions that users write. Both
 * sorts of entry share one table and are told apart by `type`: feedback is listed with its
 * writer's nickname, while consultations are listed for their own writer. `addArticle` writes to
 * the same table, from which the lists are read at each call.
 */
import type { AddArticleReq } from '@proto/nbapp'
import { questionKind, subsidy } from '@codes/nbapp'
import { nbAppService } from '@proto/nbapp/service'
import { dateText, daysAgo } from '../clock'
import { Failure } from '../failure'
import { freshId, stableId } from '../ids'
import { serve } from '../serve'
import { table } from '../table'
import { accountOf, accounts } from '../users'

/**
 * Keeps the first ten characters of the date text, which are the day. Without an argument it gives
 * today.
 */
const dayOf = (ago = 0) => dateText(daysAgo(ago).seconds).slice(0, 10)

/**
 * Built once when the module loads, so `dayOf` has to be defined above it. The id, the `hot` mark
 * and the date depend on the position, so reordering the questions changes them. The dates go back
 * from 20 days for the first entry to 20 + 5 * 9 = 65 days for the last.
 */
export const commonQuestions = [
  ['耕地地力补贴的标准是多少？', '2020年为每亩67元，2021年为每亩70元，按核定的补贴面积计算。'],
  ['补贴一直没有到账怎么办？', '请先在“我的补贴”中查看发放状态。显示“未发放”的，请携带身份证和银行卡到乡镇农业推广站核对账号。'],
  ['土地流转后补贴归谁？', '有约定的按约定执行，没有约定的归承包方。流转面积请在补贴信息中如实填报。'],
  ['哪些耕地不能享受补贴？', '畜牧养殖场用地、林地、设施农业用地、常年抛荒地，以及质量达不到耕种条件的耕地，不给予补贴。'],
  ['确权面积有误如何修改？', '在信息收集期间打开补贴详情，修改面积并上报，审核通过后生效。'],
  ['农机购置补贴如何申请？', '购机后携带身份证、购机发票和银行卡，到县农业农村局办理。'],
].map(([title, content], index) => ({
  requestId: stableId('commonQuestion', index),
  title,
  content,
  hot: index < 2,
  name: '农户',
  date: dayOf(20 + index * 9),
}))

/**
 * The fields of the request plus the id, the writer and the day, which `addArticle` fills in.
 */
interface Entry extends AddArticleReq.AsObject { id: string, userId: string, date: string }

/** The users' feedback and questions. */
const entries = table<Entry>('subsidyQuestions', () => [
  ['村民（二）', questionKind.feedback, '', '公示的名单查起来很方便，希望到账时能有短信提醒。'],
  ['test4', questionKind.feedback, '', '字大看得清，家里老人也会用。'],
  ['test4', questionKind.consultation, subsidy.farmland, '去年转包给邻居的两亩地，今年的补贴应该由谁申报？'],
].map(([name, type, subTitle, content], index) => ({
  id: stableId('question', index),
  userId: accountOf(name!).userId,
  type,
  subTitle,
  content,
  picUrl: '',
  date: dayOf(12 - index * 3),
})))

export default serve(nbAppService, {
  getNormalRequest: () => ({ listList: commonQuestions }),
  // Every text includes the empty string, so a blank search returns the whole list.
  getCJWTArticle: ({ searchText }) => ({
    listList: commonQuestions.filter(({ title, content }) => (title! + content!).includes(searchText.trim())),
  }),

  // The nickname is not stored with the entry but looked up at each call.
  getRequest: () => ({
    listList: entries
      .find({ type: questionKind.feedback }, { type: 'equal' }, '-')
      .map(entry => ({ ...entry, name: accounts.get(entry.userId).nickName })),
  }),

  // The subtitle serves as the title. The bare label "补贴类型" names no subsidy, so a general title
  // replaces it.
  getHistoryRequest: (_, { user }) => ({
    listList: entries
      .where({ userId: user.userId, type: questionKind.consultation })
      .all
      .reverse()
      .map(entry => ({ ...entry, title: entry.subTitle === '补贴类型' ? '补贴咨询' : entry.subTitle })),
  }),

  addArticle(req, { user }) {
    if (!req.content.trim())
      throw new Failure(3, '内容不能为空')
    // `userId` and `date` come after the fields of the request, so that the entry belongs to the
    // signed-in user and to today whatever the request contains.
    entries.add({ id: freshId(), ...req, userId: user.userId, date: dayOf() })
    return { isSuccess: true }
  },
})
