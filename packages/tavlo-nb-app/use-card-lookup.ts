import type { PersonMessageRes } from '@proto/nbapp'
import { stop } from '@kit/data'
import { logError } from '@kit/log'
import { messageOf, toast } from '@kit/messages'
import { PersonMessageReq } from '@proto/nbapp'
import { reactive, watch } from 'vue'
import { appPromiseClient } from './clients'

/** In ms: the lookup starts when the user has stopped typing for this time. */
const TYPING_PAUSE = 400

async function findCard(person: PersonMessageReq.AsObject) {
  return (await appPromiseClient.getPersonMessage(PersonMessageReq.from(person))).toObject()
}

/**
 * Looks up the bank card to which a person's subsidies are paid. The lookup runs each time the form changes, if name,
 * identity number and area are filled in. If the request fails, no message is shown: the user could take it for the
 * result of sending the form.
 */
export function onCardLookup(
  form: () => PersonMessageReq.AsObject,
  take: (reply: PersonMessageRes.AsObject) => unknown,
) {
  watch(form, ({ realName, idCard, area }, _, onCleanup) => {
    if (!realName || !idCard || !area)
      return
    let isCurrent = true
    const timer = setTimeout(() => {
      findCard({ realName, idCard, area }).then(reply => isCurrent && take(reply), logError)
    }, TYPING_PAUSE)
    onCleanup(() => {
      isCurrent = false
      clearTimeout(timer)
    })
  })
}

/**
 * `card` is the bank card that the last successful lookup has found. Its `confirmCard` is sent back with the form,
 * but never shown.
 */
export function useCardLookup(person: () => PersonMessageReq.AsObject) {
  const card = reactive({ bankName: '', lastCard: '', confirmCard: '' })
  let isAnswered = false

  function take({ searchResult, failMessage, bankName, lastCard, bankCard }: PersonMessageRes.AsObject) {
    isAnswered = true
    if (searchResult)
      Object.assign(card, { bankName, lastCard, confirmCard: bankCard })
    else
      toast(messageOf(failMessage, '未查询到银行卡信息'))
  }

  watch(person, () => isAnswered = false)
  onCardLookup(person, take)

  return {
    card,
    /**
     * Call this before the form is sent. It repeats a lookup that has failed or is still under way: otherwise the form
     * would be sent with no card or a stale one.
     */
    async catchUp() {
      if (!isAnswered)
        take(await findCard(person()).catch(error => stop(messageOf(error))))
    },
  }
}
