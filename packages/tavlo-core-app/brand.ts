/** The name under which the housing board is known. */
export const housingBrand = 'daz'
