/** Codes of the travel guide. Each comment names the field that contains the codes. */

/** `mainType` of a site */
export const siteKind = { scenic: 1, dining: 3 } as const

/** `subType` of a restaurant or farm stay */
export const diningKind = { restaurant: 1, farmStay: 2 } as const
export const diningKindText: Record<number, string> = { 1: '网红餐厅', 2: '农家乐' }
