import type { TagText, Tone } from '@kit/look'
import type { Offer } from '../../../market'
import { offerState } from '@codes/tddp'
import { useLoaded } from '@kit/data'
import { onShow } from '@kit/pages'
import { TddpSupplyInfoReq } from '@proto/tddp'
import { ref, watch } from 'vue'
import { TddpAppPromiseClient } from '../../../clients'
import { pageSize, whoseOffers } from '../../../market'

const tones: Record<string, Tone> = { [offerState.asked]: 'caution', [offerState.leased]: 'good' }

/**
 * Loads the first page of the user's own offers of land, or of the offers for which they have applied. `landState`
 * filters them; "" shows all.
 */
export function useOffers(which: keyof typeof whoseOffers) {
  const landState = ref('')
  const offers = useLoaded(async () => {
    const request = TddpSupplyInfoReq.from({
      curPage: 1,
      pageSize,
      landState: landState.value,
      type: whoseOffers[which],
    })
    return (await TddpAppPromiseClient.findTddpSupplyInfoPage(request)).toObject().resultsList
  })
  onShow(offers.reload)
  watch(landState, offers.reload)
  return { landState, offers }
}

export function badgeOf({ landState }: Offer, texts: Record<string, string>): TagText {
  return { text: texts[landState] ?? '', tone: tones[landState] ?? 'brand' }
}
