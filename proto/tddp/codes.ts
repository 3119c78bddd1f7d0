/**
 * Codes of the land market, and the texts that the app shows for them. The comments above the codes name the field
 * that contains them.
 */
type Texts = Record<string, string>

/** `landState` of an offer */
export const offerState = { open: '0', asked: '1', leased: '2', cancelled: '5' } as const
/** The texts that the owner of the land sees. */
export const ownOfferText: Texts = { 0: '待出租', 1: '有人想租', 2: '已出租', 5: '已取消' }
/** The texts for the same states, as shown to a user who has asked to rent the land. */
export const askedOfferText: Texts = { 0: '未出租', 1: '待租入', 2: '已租入', 5: '已取消' }

/**
 * `landState` of a request for land. `answered`: somebody has offered their land. `agreed`: the author of the request
 * has accepted the offer.
 */
export const wishState = { open: '0', answered: '1', agreed: '2' } as const
