/*
 * Checks how an area and an address become one line of text, how typed text is split into these
 * two fields, and which address is preselected. Splitting and joining are tested together, since
 * the fields must give the typed text again.
 */
import { wholeAddress } from '@packages/tavlo-xccs-app/whole-address'
import { XccsAddressDto } from '@proto/xccs'
import { expect, it } from 'vitest'
import { splitAddress, usualOf } from './addresses'

it.each([
  ['青山县青禾镇柳湾村', '村口集市5号摊', '青山县青禾镇柳湾村村口集市5号摊'],
  ['青山县 青禾镇 柳湾村 ', '青山县柳湾村5号', '青山县柳湾村5号'],
  ['东坡村', '东坡村', '东坡村'],
  ['青山县 青禾镇 ', '山西省青山县沙河镇', '山西省青山县沙河镇'],
  ['山西省 青山县 柳湾村 ', '307省道旁5号', '山西省 青山县 柳湾村 307省道旁5号'],
  ['山西省 青山县 柳湾村 ', '大省庄3号', '山西省 青山县 柳湾村 大省庄3号'],
  ['青山县 青禾镇 柳湾村 ', '原青山县供销社旁', '青山县 青禾镇 柳湾村 原青山县供销社旁'],
  ['990121', '5号摊', '5号摊'],
  ['', '幸福小区', '幸福小区'],
  ['青山县 ', '', ''],
])('shows the area "%s" with the address "%s" as "%s"', (area, address, whole) => expect(wholeAddress({ area, address })).toBe(whole))

// In the second row the text matches the area only without spaces: the area is kept, but nothing
// can be cut off, so the address is the whole text.
it.each([
  ['青山县 青禾镇 柳湾村5号', { area: '青山县 青禾镇 ', address: '柳湾村5号' }],
  ['青山县青禾镇集市5号', { area: '青山县 青禾镇 ', address: '青山县青禾镇集市5号' }],
  ['幸福小区', { area: '幸福小区', address: '幸福小区' }],
])('splits "%s" into an area and an address that together are shown as the same text again', (text, stored) => {
  expect(splitAddress(text, '青山县 青禾镇 ')).toEqual(stored)
  expect(wholeAddress(stored)).toBe(text)
})

it.each([
  ['the newest default address', [['1', '2026-01-05'], ['1', '2026-03-05'], ['1', '2026-02-05'], ['0', '2026-04-05']], 1],
  ['the last default address if they have no dates', [['0', ''], ['1', ''], ['1', '']], 2],
  ['the first address if none is the default', [['0', '2026-01-05'], ['0', '2026-03-05']], 0],
])('preselects %s', (_, rows, index) => {
  const records = rows.map(([defalutValue, createDate], addressId) => XccsAddressDto.from({ addressId: String(addressId), address: '柳湾村', defalutValue, createDate }).toObject())
  // This record is a default and newer than the others, so it would win if `usualOf` did not skip
  // records without an address.
  const contact = XccsAddressDto.from({ addressId: 'contact', defalutValue: '1', createDate: '2026-05-05' }).toObject()
  expect(usualOf([contact, ...records])?.addressId).toBe(String(index))
})
