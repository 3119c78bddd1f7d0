/*
 * Checks the text of an age range, and the path from a page's query through `readFilter` to the
 * request.
 */
import { expect, it } from 'vitest'
import { ageSection, readFilter, traitFields, villagerRequest } from './villager-filter'

it.each([
  ['', '60岁', '0,60'],
  ['18', '60', '18,60'],
  ['18', '', ''],
])('turns the ages %j to %j into the range "%s"', (from, to, section) => {
  expect(ageSection(from, to)).toBe(section)
})

it('requests villagers by the filter in the page address, or all villagers if the filter is not valid JSON', () => {
  const obj = JSON.stringify({ name: '100%&+#', marriage: '1', education: undefined, area: '柳湾村', ...traitFields('relationShip,isOnly') })
  // `idCard` comes from its own query parameter, not from `obj`. `JSON.stringify` drops the
  // undefined `education`, so `whcd` stays empty.
  expect(villagerRequest(readFilter({ obj, idCard: '99012' })).toObject()).toMatchObject({ name: '100%&+#', idCard: '99012', hyzc: '1', whcd: '', relationShip: '01', isOnly: '1', isPower: '' })
  expect(readFilter({ obj: '{"half' })).toEqual({})
})
