import { storage } from '@kit/storage'
import { beforeEach, expect, it } from 'vitest'
import { dictLabel, dictList } from './dictionary'

const identityType = [{ value: '1', label: '党员' }, { value: '02', label: '低保户' }]
beforeEach(() => storage.set('personDict', JSON.stringify({ identityType })))

it.each([
  ['identityType', '1', '党员'],
  ['identityType', 1, '党员'],
  ['identityType', '02,9,1', '低保户,党员'],
  ['identityType', '2', ''],
  ['identityType', undefined, ''],
  ['nation', '01', ''],
])('%s %s reads "%s"', (key, code, label) => {
  expect(dictLabel(key, code)).toBe(label)
})

it('follows the storage: rebuilt, cleared at sign-out, or damaged', () => {
  expect(dictList('identityType')).toEqual(identityType)
  storage.set('personDict', JSON.stringify({ nation: [{ value: '01', label: '汉族' }] }))
  expect(dictLabel('nation', '01')).toBe('汉族')
  storage.clear()
  expect(dictList('nation')).toEqual([])
  storage.set('personDict', '{"nation":[')
  expect(dictList('nation')).toEqual([])
})
