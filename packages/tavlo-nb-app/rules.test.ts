import { expect, it } from 'vitest'
import { identityFault } from './rules'

it.each([
  ['11010519491231002X', ''],
  ['11010519491231002x', ''],
  ['110105194912310021', '身份证号码错误'],
  ['110105490230002', ''],
  ['910105491231002', ''],
  // The residence permit for people from Taiwan, and the new card for foreigners.
  ['830000199003070019', ''],
  ['932628199901010012', ''],
  ['190105491231002', '地址编码错误'],
  ['990105491231002', '地址编码错误'],
  ['11010549123100', '身份证号格式错误'],
  ['11010519491231002', '身份证号格式错误'],
  ['11010519491331002X', '身份证号格式错误'],
  ['11010517491231002X', '身份证号格式错误'],
])('checks the identity number %s with the result %j', (number, fault) => expect(identityFault(number)).toBe(fault))
