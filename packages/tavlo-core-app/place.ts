import { readSettings } from './settings'

/** The county whose app this is, its city and its province. */
export const { provinceName, cityName, countyName } = readSettings({ provinceName: 'Harlu省', cityName: 'Mirran市', countyName: 'Wenlo县' })

/** As people call it: "Wenlo". */
export const countyShortName = countyName.replace(/^(.{2,})[县市区旗]$/, '$1')
