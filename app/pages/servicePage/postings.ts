import type { Board } from './boards'
import { writeCode } from '@codes/bmfw'
import { createOnce, holdsSent, resendIfLost, usePublish } from '@kit/data'
import { mobile, required } from '@kit/forms'
import { pages } from '@kit/pages'
import { useUserStore } from '@packages/tavlo-oauth-app/stores/user'
import { StatusResponse } from '@proto/bmfw'

export const pageSize = 20

/** For every write of this service: only "200" is a success. */
export const ok = (reply: StatusResponse) => Number(reply.getCode()) === writeCode.done

/** The reply of a deletion: what is gone is deleted. */
export const deleted = (call: Promise<StatusResponse>) => resendIfLost(call, StatusResponse.from({ code: `${writeCode.done}` }))

export const serviceError = '服务出错，请反馈'

export const isOwn = (posting: { createUserId: string }) => posting.createUserId === useUserStore().user?.userId

export const phoneRules = (missing: string) => [required(missing), mobile('请输入正确的手机号')]

interface Own<Posting> {
  /** The user's own postings, in whatever state. */
  find: () => Promise<{ toObject: () => { resultsList: (Posting & { createDate?: { seconds: number } })[] } }>
  id: keyof Posting
}

/** `post(posting)` stores it once, or changes the one with its id, also where replies are lost. */
export function postedOnce<Posting extends object>(own: Own<Posting>, send: (posting: Posting) => Promise<StatusResponse>) {
  const store = createOnce(async (sent: Posting, since) => {
    const { resultsList } = (await own.find()).toObject()
    // The newest come first.
    return resultsList.filter(holdsSent(sent, since)).sort((one, other) => one.createDate!.seconds - other.createDate!.seconds).map(row => row[own.id])
  }, () => StatusResponse.from({ code: `${writeCode.done}` }))
  return (posting: Posting) => store(posting, (sent, id) => send({ ...sent, [own.id]: id }), posting[own.id] || undefined)
}

/** The write of a board's form. The list takes the form's place, so that going back does not lead to sending it twice. */
export function usePosting(board: Board, post: () => Promise<StatusResponse>) {
  return usePublish(post, { ok, message: board.published, then: () => pages.finish(board.list) })
}
