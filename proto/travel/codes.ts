/** Codes of the travel guide. */

/** `mainType` of a site */
export const siteKind = { scenic: 1, dining: 3 } as const

/** `subType` of a site for dining, with the headings that screens show. */
export const diningKind = { restaurant: 1, farmStay: 2 } as const
export const diningKindText: Record<number, string> = { 1: '网红餐厅', 2: '农家乐' }
