/*
 * Reports, for each kind of meeting, how many notices an area has sent and how many of those
 * meetings have already started, counted afresh from `notices` on each call.
 */
import { messageService } from '@proto/message/service'
import { articles } from '../articles'
import { now } from '../clock'
import { stableId } from '../ids'
import { serve } from '../serve'
import { notices } from './notices'
import { kinds } from './past-notices'

export default serve(messageService, {
  findWorkMeetBaseList(req, { user }) {
    const area = user.within(req.area)
    // Matching by prefix includes the places below an area: '990121100201' counts towards
    // '990121100'.
    const called = (code: string) =>
      notices.where(({ area: place, activeType }) => activeType === code && place.startsWith(area)).all
    return {
      resultsList: kinds.map(({ code, name }, index) => ({
        meetId: { value: stableId('meeting', area, code) },
        area,
        meetCode: code,
        meetName: name,
        shoudNum: called(code).length,
        actNum: called(code).filter(({ activeDate }) => activeDate!.seconds < now()).length,
        listOrder: index + 1,
        articleId: articles.all.find(article => article.title.includes(`${name}工作规范`))?.articleId,
      })),
    }
  },
})
