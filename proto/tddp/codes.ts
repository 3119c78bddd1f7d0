/** Codes of the land market, with the texts that screens show for them. */
type Texts = Record<string, string>

/** `landState` of an offer */
export const offerState = { open: '0', asked: '1', leased: '2', cancelled: '5' } as const
/** As its owner reads it. */
export const ownOfferText: Texts = { 0: '待出租', 1: '有人想租', 2: '已出租', 5: '已取消' }
/** As somebody reads it who asked for the land. */
export const askedOfferText: Texts = { 0: '未出租', 1: '待租入', 2: '已租入', 5: '已取消' }

/** `landState` of a wish: answered by somebody who has land, then agreed by who wished. */
export const wishState = { open: '0', answered: '1', agreed: '2' } as const
