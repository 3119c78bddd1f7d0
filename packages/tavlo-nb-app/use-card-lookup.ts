import type { PersonMessageRes } from '@proto/nbapp'
import { toast, toastError } from '@kit/feedback'
import { PersonMessageReq } from '@proto/nbapp'
import { reactive, watch } from 'vue'
import { appPromiseClient } from './clients'

/** In ms: a number that is still being typed is not looked up. */
const TYPING_PAUSE = 400

/** Looks up the card to which a person's subsidies are paid, whenever the form changes while all that tells him is filled in. */
export function onCardLookup(form: () => PersonMessageReq.AsObject, take: (reply: PersonMessageRes.AsObject) => unknown) {
  watch(form, ({ realName, idCard, area }, _, onCleanup) => {
    if (!realName || !idCard || !area)
      return
    let isCurrent = true
    const timer = setTimeout(async () => {
      try {
        const reply = await appPromiseClient.getPersonMessage(PersonMessageReq.from({ realName, idCard, area }))
        if (isCurrent)
          take(reply.toObject())
      }
      catch (error) {
        if (isCurrent)
          toastError(error)
      }
    }, TYPING_PAUSE)
    onCleanup(() => {
      isCurrent = false
      clearTimeout(timer)
    })
  })
}

/** The card that was looked up. `confirmCard` is only to be sent back: it is never shown. A lookup that finds nothing leaves the earlier one. */
export function useCardLookup(person: () => PersonMessageReq.AsObject) {
  const card = reactive({ bankName: '', lastCard: '', confirmCard: '' })

  onCardLookup(person, ({ searchResult, failMessage, bankName, lastCard, bankCard }) => {
    if (searchResult)
      Object.assign(card, { bankName, lastCard, confirmCard: bankCard })
    else
      toast(failMessage || '未查询到银行卡信息')
  })

  return card
}
