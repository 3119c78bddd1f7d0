import { expect, it } from 'vitest'
import { ageSection, readFilter, traitFields, villagerRequest } from './villager-filter'

it.each([
  ['', '60', '0,60'],
  ['18', '60', '18,60'],
  ['18', '', ''],
])('reads the ages %j to %j', (from, to, section) => {
  expect(ageSection(from, to)).toBe(section)
})

it('asks for what the sheet has handed over, and for everybody when that is unreadable', () => {
  const obj = JSON.stringify({ name: '100%&+#', marriage: '1', education: undefined, area: '柳湾村', ...traitFields('relationShip,isOnly') })
  expect(villagerRequest(readFilter({ obj, idCard: '99012' })).toObject()).toMatchObject({ name: '100%&+#', idCard: '99012', hyzc: '1', whcd: '', relationShip: '01', isOnly: '1', isPower: '' })
  expect(readFilter({ obj: '{"half' })).toEqual({})
})
