import { afterEach, expect, it, vi } from 'vitest'
import { storage } from './storage'

afterEach(() => {
  vi.restoreAllMocks()
  localStorage.clear()
})

it('keeps values as they are', () => {
  for (const value of [1, '1', '{"a":1}', false, { list: [{ id: '3' }] }, '']) {
    storage.set('key', value)
    expect(storage.get('key')).toEqual(value)
  }
})

it('reads what is missing or damaged as the empty text', () => {
  localStorage.setItem('app:damaged', '{"a":')
  expect([storage.get('missing'), storage.get('damaged')]).toEqual(['', ''])
})

it('clears its own keys only', () => {
  localStorage.setItem('other', 'stays')
  storage.set('a', 1)
  storage.set('b', 2)
  storage.clear()
  expect([storage.get('a'), storage.get('b'), localStorage.getItem('other')]).toEqual(['', '', 'stays'])
})

it('works on from memory when the phone stores nothing', () => {
  storage.set('name', '旧')
  vi.spyOn(console, 'error').mockReturnValue()
  const full = vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new Error('QuotaExceededError')
  })
  storage.set('name', '新')
  expect(storage.get('name')).toBe('新')
  full.mockRestore()
  storage.remove('name')
  expect(storage.get('name')).toBe('')
})
