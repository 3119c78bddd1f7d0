import { showResult } from '../messages/result'
import { useWrite } from './use-write'

interface Publishing<Reply> {
  /** Of the popup. */
  message: string
  ok?: (reply: Reply) => boolean
  /** After the popup; its back key leads back from the form instead. */
  then: () => unknown
}

/** The write of a form that puts something on a board, and ends in the popup "发布成功". */
export function usePublish<Reply>(action: () => Promise<Reply>, { message, ok, then }: NoInfer<Publishing<Reply>>) {
  const title = '发布成功'
  return useWrite(action, { ok, failed: '发布失败，请重试', done: title, wait: () => showResult({ title, message }), then })
}
