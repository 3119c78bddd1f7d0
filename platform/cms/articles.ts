/*
 * Serves the shared articles as pages, newest first, and as single details with renamed fields.
 */
import { cmsService } from '@proto/cms/service'
import { articles } from '../articles'
import { dateText } from '../clock'
import { serve } from '../serve'

export default serve(cmsService, {
  findCmsArticlePage: req => articles.page(req, { categoryId: 'equal', title: 'contains' }, '-createDate'),

  getArticleDetail({ articleId }) {
    const { title, intro, createDate, picUrl, articleDetail } = articles.get(articleId)
    // Sixteen characters keep the minutes and drop the seconds: "2024-03-01 08:30".
    return { title, summary: intro, date: dateText(createDate!.seconds).slice(0, 16), picture: picUrl, articleDetail }
  },
})
