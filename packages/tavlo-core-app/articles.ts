import { CmsArticleReq } from '@proto/cms'
import { cmsPromiseClient } from './clients'

/** Loads a page of a category's articles, the newest first. The categories are in `articleCategory` (`@codes/cms`). */
export async function findArticles(category: string, { page = 1, size = 10, title = '' } = {}) {
  const request = CmsArticleReq.from({ categoryId: category, curPage: page, pageSize: size, title })
  return (await cmsPromiseClient.findCmsArticlePage(request)).toObject()
}
