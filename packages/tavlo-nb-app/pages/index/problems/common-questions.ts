import { CJWTArticlesReq, NormalRequestReq } from '@proto/nbapp'
import { appPromiseClient } from '../../../clients'

/** Loads all common questions if `searchText` is undefined. Otherwise searches them, even for an empty text. */
export async function findQuestions(searchText?: string) {
  const reply = searchText === undefined
    ? appPromiseClient.getNormalRequest(new NormalRequestReq())
    : appPromiseClient.getCJWTArticle(CJWTArticlesReq.from({ searchText }))
  return (await reply).toObject().listList
}
