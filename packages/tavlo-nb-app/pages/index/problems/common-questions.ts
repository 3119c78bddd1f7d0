import { CJWTArticlesReq, NormalRequestReq } from '@proto/nbapp'
import { appPromiseClient } from '../../../clients'

/** Loads all common questions. With a `searchText`, even an empty one, it searches them instead. */
export async function findQuestions(searchText?: string) {
  const reply = searchText === undefined ? appPromiseClient.getNormalRequest(new NormalRequestReq()) : appPromiseClient.getCJWTArticle(CJWTArticlesReq.from({ searchText }))
  return (await reply).toObject().listList
}
