import { articleCategory } from '@codes/nbapp'
import { pages } from '@kit/pages'
import { findArticles } from '@packages/tavlo-nb-app/articles'
import { appPromiseClient } from '@packages/tavlo-nb-app/clients'

export const noticePicture = './static/ykt/imagelist.svg'

/** The newest notices about one-card payments. The service for farm subsidies (`tavlo-nb-app`) stores them. */
export function findNotices(pageSize: number) {
  return findArticles({ categoryId: articleCategory.cardNotices, pageSize, appType: 'ykt' }, appPromiseClient)
}

export function openNotice({ articleId }: { articleId: string }) {
  return pages.open('/packages/tavlo-ykt-app/pages/index/workNews/detailsWork', { articleid: articleId })
}
