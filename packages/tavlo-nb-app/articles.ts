import { articleCategory, articleCategoryText } from '@codes/nbapp'
import { pages } from '@kit/pages'
import { SiteArticlePageReq } from '@proto/nbapp'
import { appPromiseClient2 } from './clients'

/**
 * The article tabs of the subsidy home page, in order. The pages in `views/workNews` get the index of a tab as the
 * query parameter `current`.
 */
export const articleTabs = [articleCategory.news, articleCategory.policies, articleCategory.notices]
  .map(categoryId => ({
    categoryId,
    title: articleCategoryText[categoryId]!,
    hasPictures: categoryId === articleCategory.news,
  }))

export const articleTab = (current: string | number = 0) => articleTabs[Number(current)] ?? articleTabs[0]!

/** The first page of a category's articles. The default client sends no token, so it also works without a sign-in. */
export async function findArticles(request: Partial<SiteArticlePageReq.AsObject>, client = appPromiseClient2) {
  return (await client.getSiteArticlePage(SiteArticlePageReq.from({ curPage: 1, ...request }))).toObject().resultsList
}

export function openArticle({ articleId }: { articleId: string }, current: string | number) {
  return pages.open('/packages/tavlo-nb-app/views/workNews/detailsWork', { articleid: articleId, current })
}
