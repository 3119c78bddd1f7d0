import { readSettings } from './settings'

/** The county that the app is for, with its city and province. */
export const { provinceName, cityName, countyName } = readSettings({
  provinceName: 'Harlu省',
  cityName: 'Mirran市',
  countyName: 'Wenlo县',
})

/** The county's name without 县, 市, 区 or 旗 at its end: "Wenlo". A name that ends in 自治县, 自治旗, 特区 or 林区 stays whole. */
export const countyShortName = /(?:自治[县旗]|[特林]区)$/.test(countyName)
  ? countyName
  : countyName.replace(/^(.{2,})[县市区旗]$/, '$1')
