import { showResult } from '../messages/result'
import { useWrite } from './use-write'

interface Publishing<Reply> {
  /** The text of the success popup. */
  message: string
  ok?: (reply: Reply) => boolean
  /** Called when the user closes the popup by its button. If they press the back key, the form closes instead. */
  then: () => unknown
}

/** `useWrite` for forms that publish a post. Shows the popup "发布成功" at the end. */
export function usePublish<Reply>(action: () => Promise<Reply>, { message, ok, then }: NoInfer<Publishing<Reply>>) {
  const title = '发布成功'
  return useWrite(action, { ok, failed: '发布失败，请重试', done: title, wait: () => showResult({ title, message }), then })
}
