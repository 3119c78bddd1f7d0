import { expect, it } from 'vitest'
import { isTemperature, warningsOf } from './health'

it.each([
  ['34', false],
  ['34.1', true],
  ['42.9', true],
  ['43', false],
  ['37.2abc', false],
  ['3.7e1', false],
  ['0x25', false],
])('accepts %s as a temperature: %s', (text, isTaken) => {
  expect(isTemperature(text)).toBe(isTaken)
})

it.each([
  [{ bodyThermometer: '37.20', isSymptom: 0 }, []],
  [{ bodyThermometer: '' }, []],
  [{ bodyThermometer: '37.3' }, ['体温异常']],
  [{ bodyThermometer: '36.5', isContactCold: 1, isDangerTravel: 2 }, ['有近21天去过中高风险地区', '有接触冷链食品或冷链行业']],
])('returns the warnings for the answers %o', (answers, warnings) => {
  expect(warningsOf(answers)).toEqual(warnings)
})

it('adds new warnings below the earlier ones that still apply', () => {
  const first = warningsOf({ bodyThermometer: '', isDangerTravel: 1 })
  const second = warningsOf({ bodyThermometer: '38', isDangerTravel: 2 }, first)
  expect(second).toEqual(['有近21天去过中高风险地区', '体温异常'])
  expect(warningsOf({ bodyThermometer: '38', isDangerTravel: 0 }, second)).toEqual(['体温异常'])
})
