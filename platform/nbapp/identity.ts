import { nbAppService } from '@proto/nbapp/service'
import { bankCards, isHeldByAnother, villagerNamed } from '../identities'
import { serve } from '../serve'

export default serve(nbAppService, {
  /** The card's number stays here: who looks it up has yet to prove that it is his. */
  getPersonMessage({ realName, idCard }, { user }) {
    const villager = villagerNamed(realName, idCard)
    const card = villager && !isHeldByAnother(villager, user) && bankCards.peek(villager.paperNumber)
    if (!card)
      return { searchResult: false, failMessage: '未查询到银行卡信息' }
    const lastCard = card.bankCard.slice(-4)
    return { searchResult: true, bankName: card.bankName, bankCard: `***************${lastCard}`, lastCard }
  },
})
