/**
 * Codes of the housing exchange, and the texts that the app shows for them. Each comment names the field that
 * contains the codes.
 */
type Texts = Record<string, string>

/** `roomState` of a house offer */
export const offerState = { open: '0', let: '1', withdrawn: '2', inReview: '3' } as const
export const offerStateText: Texts = { 0: '待出租', 1: '已出租', 2: '已取消', 3: '待审核' }

/** `roomState` of a posting by a user who is looking for a house */
export const wishState = { open: '0', rented: '1', withdrawn: '2' } as const
export const wishStateText: Texts = { 0: '已发布', 1: '已租赁', 2: '已取消' }

/** `haveYard` of an offer, and `haveYard` and `isRemind` of the owner's lease record */
export const offerFlag = { yes: '1', no: '0' } as const
/**
 * `haveYard` of a posting by a user who is looking for a house, and `haveYard` and `isRemind` of the tenant's lease
 * record. Unlike in `offerFlag`, "0" means yes.
 */
export const wishFlag = { yes: '0', no: '1' } as const

/** `type` in a query of offers: those of all users, or the user's own */
export const whoseOffers = { all: '0', own: '1' } as const
export const whoseWishes = { all: 'index', own: '' } as const
