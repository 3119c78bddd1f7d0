import { CJWTArticlesReq, NormalRequestReq } from '@proto/nbapp'
import { appPromiseClient } from '../../../clients'

/** The common questions, or with a text (an empty one too) those that a search for it finds. */
export async function findQuestions(searchText?: string) {
  const reply = searchText === undefined ? appPromiseClient.getNormalRequest(new NormalRequestReq()) : appPromiseClient.getCJWTArticle(CJWTArticlesReq.from({ searchText }))
  return (await reply).toObject().listList
}
