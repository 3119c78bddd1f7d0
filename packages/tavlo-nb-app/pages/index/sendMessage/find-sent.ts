import { parseDate } from '@kit/date'
import { MesDetailReq, SendedMessageReq } from '@proto/nbapp'
import { appPromiseClient } from '../../../clients'

interface Sent { messageTitle: string, messageContent: string, organName: string, areaName: string }

/** The stored message, by all that the service tells of it: the same words may just have gone to another organisation. */
export async function findSent({ messageTitle, messageContent, organName, areaName }: Sent, since: number) {
  const { listList } = (await appPromiseClient.getSendedMessage(new SendedMessageReq())).toObject()
  for (const { messageId } of listList.filter(row => row.messageTitle === messageTitle.trim() && Number(parseDate(row.date)) >= since)) {
    const stored = (await appPromiseClient.getSendedMesDetail(MesDetailReq.from({ messageId }))).toObject()
    if (stored.messageContent === messageContent.trim() && stored.messageTo === organName && stored.messageArea.endsWith(areaName))
      return messageId
  }
}
