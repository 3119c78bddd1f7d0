/** The title of the housing pages (app/pages/houseManage). */
export const housingBrand = 'daz'
