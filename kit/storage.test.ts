/*
 * Checks the storage against the real `localStorage`, which is emptied after each test. Values
 * that could not be stored live in the module's memory, which that does not empty, so a test that
 * causes such a failure has to remove its key itself.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { storage } from './storage'

afterEach(() => {
  vi.restoreAllMocks()
  localStorage.clear()
})

it('returns values in their original type', () => {
  for (const value of [1, '1', '{"a":1}', false, { list: [{ id: '3' }] }, '']) {
    storage.set('key', value)
    expect(storage.get('key')).toEqual(value)
  }
})

it('returns "" for a missing or damaged value', () => {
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

it('keeps values in memory if the phone cannot store them', () => {
  storage.set('name', '旧')
  vi.spyOn(console, 'error').mockReturnValue()
  const full = vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new Error('QuotaExceededError')
  })
  storage.set('name', '新')
  // `localStorage` still holds the old name here, so the value in memory has to win.
  expect(storage.get('name')).toBe('新')
  full.mockRestore()
  storage.remove('name')
  // Both copies must be gone: if only the one in memory were removed, the old name would come
  // back.
  expect(storage.get('name')).toBe('')
})
