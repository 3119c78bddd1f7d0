import type { Board } from './boards'
import { writeCode } from '@codes/bmfw'
import { createOnce, holdsSent, resendIfLost, usePublish } from '@kit/data'
import { mobile, required } from '@kit/forms'
import { pages } from '@kit/pages'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { StatusResponse } from '@proto/bmfw'

export const pageSize = 20

export const ok = (reply: StatusResponse) => Number(reply.getCode()) === writeCode.done

/**
 * Sends a deletion again if its reply was lost. The reply "not found" counts as a success, because the first call may
 * have deleted the post.
 */
export function resendDeletion(call: Promise<StatusResponse>) {
  return resendIfLost(call, StatusResponse.from({ code: `${writeCode.done}` }))
}

export const serviceError = '服务出错，请反馈'

export const isOwn = (posting: { createUserId: string }) => posting.createUserId === useUserStore().user?.userId

export function shortened(text: string, length: number) {
  const letters = [...text]
  return letters.length > length ? `${letters.slice(0, length).join('')}...` : text
}

/**
 * A question about a post. It names the post, because on a slow connection the question may appear only after the user
 * has tapped another post.
 */
export const questionAbout = (text: string, message: string) => ({ title: shortened(text, 20), message })

export const phoneRules = (missing: string) => [required(missing), mobile('请输入正确的手机号')]

interface Own<Posting> {
  /** Loads a page of the user's own posts, including closed ones. */
  find: (curPage: number) => Promise<{
    toObject: () => { resultsList: (Posting & { createDate?: { seconds: number } })[], recordCount: number }
  }>
  id: keyof Posting
}

/**
 * Returns `post(posting)`. If `posting` has an id, this changes the existing post. Otherwise it adds a new one, but
 * only once even if the reply is lost.
 */
export function postOnce<Posting extends object>(
  own: Own<Posting>,
  send: (posting: Posting) => Promise<StatusResponse>,
) {
  const addOnce = createOnce(async (sent: Posting, since) => {
    const { resultsList, recordCount } = (await own.find(1)).toObject()
    // The newest post is on the last page if the service returns the oldest first.
    const lastPage = Math.ceil(recordCount / pageSize)
    const last = lastPage > 1 ? (await own.find(lastPage)).toObject().resultsList : []
    // `createOnce` needs the oldest first.
    return [...resultsList, ...last]
      .filter(holdsSent(sent, since))
      .sort((one, other) => one.createDate!.seconds - other.createDate!.seconds)
      .map(row => row[own.id])
  }, () => StatusResponse.from({ code: `${writeCode.done}` }))
  return (posting: Posting) =>
    addOnce(posting, (sent, id) => send({ ...sent, [own.id]: id }), posting[own.id] || undefined)
}

/** Publishes a post and opens the list of posts in place of the form, so the user cannot go back and send it twice. */
export function usePosting(board: Board, post: () => Promise<StatusResponse>) {
  return usePublish(post, { ok, message: board.published, then: () => pages.finish(board.list) })
}
