/** The name under which users find the housing pages (app/pages/houseManage). */
export const housingBrand = 'daz'
