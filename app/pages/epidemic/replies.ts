import { accepted } from '@kit/data'
import { showResult } from '@kit/messages'
import { StatusResponse } from '@proto/plague'

/** Of a list that has a code of its own: no rows beside a refusal are a failed read, not an empty list. */
export function rowsOf<Row>(reply: { code: string, resultsList: Row[] }) {
  return (reply.resultsList.length ? reply : accepted(reply)).resultsList
}

/** Stands for that of a write which has been done, but whose own was lost. */
export const itsReply = () => StatusResponse.from({ code: '200' })

/** For `ok` of a write whose reply may stay empty. A code that is no number refuses too. */
export const notRefused = (reply: StatusResponse) => ['', '200'].includes(reply.getCode())

export const thank = (title = '上报成功') => showResult({ title, message: '感谢您为疫情管控做出奉献' })

export const thankForRegistering = () => showResult({ title: '登记成功', message: '感谢您为疫情管控做出奉献，为了全村人口的健康安全还需您完成健康打卡' })

/** For `ask` of a write. */
export const gently = (message: string) => ({ title: '温馨提示', message })
