import { messageService } from '@proto/message/service'
import { articles } from '../articles'
import { DAY, now } from '../clock'
import { stableId } from '../ids'
import { serve } from '../serve'
import { notices } from './notices'
import { kinds } from './past-notices'

export default serve(messageService, {
  findWorkMeetBaseList(req, { user }) {
    const area = user.within(req.area)
    const held = notices.where(({ area: place, activeDate }) => place.startsWith(area) && activeDate!.seconds < now() && activeDate!.seconds > now() - 365 * DAY).all
    return {
      resultsList: kinds.map(({ code, name, interval }, index) => ({
        meetId: { value: stableId('meeting', area, code) },
        area,
        meetCode: code,
        meetName: name,
        shoudNum: Math.round(365 / interval),
        actNum: held.filter(notice => notice.activeType === code).length,
        listOrder: index + 1,
        articleId: articles.all.find(article => article.title.includes(`${name}工作规范`))?.articleId,
      })),
    }
  },
})
