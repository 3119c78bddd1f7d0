/** Codes of the housing exchange, with the texts that screens show for them. */
type Texts = Record<string, string>

/** `roomState` of an offer */
export const offerState = { open: '0', let: '1', withdrawn: '2', inReview: '3' } as const
export const offerStateText: Texts = { 0: '待出租', 1: '已出租', 2: '已取消', 3: '待审核' }

/** `roomState` of a wish */
export const wishState = { open: '0', rented: '1', withdrawn: '2' } as const
export const wishStateText: Texts = { 0: '已发布', 1: '已租赁', 2: '已取消' }

/** `haveYard` of an offer, `haveYard` and `isRemind` of its owner's lease record */
export const offerFlag = { yes: '1', no: '0' } as const
/** The same of a wish and its tenant's lease record, the other way round; empty is a yes too. */
export const wishFlag = { yes: '0', no: '1' } as const

/** `type` of a query */
export const whoseOffers = { all: '0', own: '1' } as const
export const whoseWishes = { all: 'index', own: '' } as const
