import { CJWTArticlesReq, NormalRequestReq } from '@proto/nbapp'
import { appPromiseClient } from '../../../clients'

/** Without `searchText` all common questions, otherwise the results of a search, also for "". */
export async function findQuestions(searchText?: string) {
  const reply = searchText === undefined ? appPromiseClient.getNormalRequest(new NormalRequestReq()) : appPromiseClient.getCJWTArticle(CJWTArticlesReq.from({ searchText }))
  return (await reply).toObject().listList
}
