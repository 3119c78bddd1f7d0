import { accepted } from '@kit/data'
import { showResult } from '@kit/messages'
import { StatusResponse } from '@proto/plague'

/**
 * The rows of a reply. If there are none and the reply has an error code, this throws an error, so that the page does
 * not show an empty list.
 */
export function rowsOf<Row>(reply: { code: string, resultsList: Row[] }) {
  return (reply.resultsList.length ? reply : accepted(reply)).resultsList
}

/** A success reply, to use when a write has been done but its reply was lost. */
export const successReply = () => StatusResponse.from({ code: '200' })

export const thank = (title = '上报成功') => showResult({ title, message: '感谢您为疫情管控做出奉献' })

export const thankForRegistering = () => showResult({ title: '登记成功', message: '感谢您为疫情管控做出奉献，为了全村人口的健康安全还需您完成健康打卡' })

/**
 * Returns a question with the title "温馨提示", which the user has to confirm before something is sent. For an action on
 * one row of a list, pass its `person`, so that the question names them: on a slow connection it may appear only after
 * the user has tapped another row.
 */
export function gently(message: string, person?: { realName: string }) {
  return { title: '温馨提示', message: person ? `${person.realName}\n${message}` : message }
}
