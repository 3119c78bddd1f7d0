import { MesDetailReq, SendedMessageReq } from '@proto/nbapp'
import { areaNameOf } from '../../../areas'
import { appPromiseClient } from '../../../clients'
import { isSince } from '../../../format'

interface Sent { messageTitle: string, messageContent: string, messageArea: string, organName: string }

/** The stored message, by all that the service tells of it: the same words may just have gone to another organisation. */
export async function findSent({ messageTitle, messageContent, messageArea, organName }: Sent, since: number) {
  const { listList } = (await appPromiseClient.getSendedMessage(new SendedMessageReq())).toObject()
  const areaName = await areaNameOf(messageArea).catch(() => '')
  for (const { messageId } of listList.filter(row => row.messageTitle.trim() === messageTitle.trim() && isSince(row.date, since))) {
    const stored = (await appPromiseClient.getSendedMesDetail(MesDetailReq.from({ messageId }))).toObject()
    if (stored.messageContent.trim() === messageContent.trim() && stored.messageTo === organName && stored.messageArea.endsWith(areaName))
      return messageId
  }
}
