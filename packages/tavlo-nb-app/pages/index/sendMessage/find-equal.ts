import { MesDetailReq, SendedMessageReq } from '@proto/nbapp'
import { areaNameOf } from '../../../areas'
import { appPromiseClient } from '../../../clients'

interface Sent {
  messageTitle: string
  messageContent: string
  messageType: string
  messageArea: string
  messageFile: string
  organName: string
}

/**
 * Finds the user's sent messages that equal `sent`, to see after a lost reply whether it was stored. Compares all
 * fields, because the user may have sent the same text to another organisation.
 */
export async function findEqual(sent: Sent) {
  const { listList } = (await appPromiseClient.getSendedMessage(new SendedMessageReq())).toObject()
  const titled = listList.filter(row => row.messageTitle.trim() === sent.messageTitle.trim())
  const details = await Promise.all(titled.map(async ({ messageId }) => {
    const reply = await appPromiseClient.getSendedMesDetail(MesDetailReq.from({ messageId }))
    return reply.toObject()
  }))
  const areaName = details.length ? await areaNameOf(sent.messageArea) : ''
  return details.filter(({ messageContent, messageType, messageTo, messageArea, filelistList }) =>
    messageContent.trim() === sent.messageContent.trim()
    && messageType === sent.messageType
    && messageTo === sent.organName
    && messageArea.endsWith(areaName)
    && filelistList.map(({ fileUrl }) => fileUrl).join(',') === sent.messageFile,
  )
}
