import type { PersonMessageRes } from '@proto/nbapp'
import { stop } from '@kit/data'
import { logError } from '@kit/log'
import { messageOf, toast } from '@kit/messages'
import { PersonMessageReq } from '@proto/nbapp'
import { reactive, watch } from 'vue'
import { appPromiseClient } from './clients'

/** In ms: a number that is still being typed is not looked up. */
const TYPING_PAUSE = 400

const findCard = async (person: PersonMessageReq.AsObject) => (await appPromiseClient.getPersonMessage(PersonMessageReq.from(person))).toObject()

/**
 * Looks up the card to which a person's subsidies are paid, whenever the form changes while all that tells him is filled in.
 * It tells of no failure: that would read as the outcome of what he has just sent.
 */
export function onCardLookup(form: () => PersonMessageReq.AsObject, take: (reply: PersonMessageRes.AsObject) => unknown) {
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

/** The card that was looked up. `confirmCard` is only to be sent back: it is never shown. A lookup that finds nothing leaves the earlier one. */
export function useCardLookup(person: () => PersonMessageReq.AsObject) {
  const card = reactive({ bankName: '', lastCard: '', confirmCard: '' })
  let isAnswered = false

  function take({ searchResult, failMessage, bankName, lastCard, bankCard }: PersonMessageRes.AsObject) {
    isAnswered = true
    if (searchResult)
      Object.assign(card, { bankName, lastCard, confirmCard: bankCard })
    else
      toast(failMessage || '未查询到银行卡信息')
  }

  watch(person, () => isAnswered = false)
  onCardLookup(person, take)

  return {
    card,
    /** For a write: makes up for a lookup that has failed or is still under way, so that no card goes out empty or of what was typed before. */
    async catchUp() {
      if (!isAnswered)
        take(await findCard(person()).catch(error => stop(messageOf(error))))
    },
  }
}
